import "../../ui/styles/index.css";
import { configureStore } from "@reduxjs/toolkit";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { toastManager } from "../../page/index.ts";
import { appReducer, settingsUpdated } from "../../store/index.ts";
import { ToastProvider, TooltipProvider } from "../../ui/index.ts";
import { EditorSurroundingsContext, TextEditor } from "../text-editor/index.ts";
import { BrowseFilesButton, FileInsertionArea } from "./index.ts";

const surroundings = { FileInsertionArea };
const fileInsertion = { enabled: true };

/** Shows an editor that is none of a test string; `onChange` gets its text. */
export function openPlainEditor(onChange: (text: string) => void): void {
  const store = configureStore({ reducer: appReducer });
  store.dispatch(settingsUpdated({ fileLoadingMode: "automatic" }));
  createRoot(document.getElementById("root")!).render(
    <Provider store={store}>
      <ToastProvider manager={toastManager}>
        <TooltipProvider>
          <EditorSurroundingsContext value={surroundings}>
            <TextEditor
              fileInsertion={fileInsertion}
              placeholder={<BrowseFilesButton label="browse files" />}
              onChange={onChange}
            />
          </EditorSurroundingsContext>
        </TooltipProvider>
      </ToastProvider>
    </Provider>,
  );
}
