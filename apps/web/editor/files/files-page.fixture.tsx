/*
 * Draws a text editor outside the workspace, with the insertion area passed through context and
 * the browse button in its placeholder, so that browser tests can add files to it.
 */
import { drawPage } from "../../frame/page-around.fixture.tsx";
import { EditorSurroundingsContext, TextEditor } from "../text-editor/index.ts";
import { BrowseFilesButton, FileInsertionArea } from "./index.ts";

const surroundings = { FileInsertionArea };
const fileInsertion = { enabled: true };

/** Shows an editor that is none of a test string; `onChange` gets its text. */
export async function openPlainEditor(onChange: (text: string) => void): Promise<void> {
  await drawPage({
    element: (
      <EditorSurroundingsContext value={surroundings}>
        <TextEditor
          fileInsertion={fileInsertion}
          placeholder={<BrowseFilesButton label="browse files" />}
          onChange={onChange}
        />
      </EditorSurroundingsContext>
    ),
    // Changes the loading mode alone, so that files load without a question.
    change: ({ settings }) => ({ settings: { ...settings, fileLoadingMode: "automatic" } }),
  });
}
