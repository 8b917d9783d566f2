import { buildQueryString, createEditorPath } from "@sievelab/shared";
import {
  getReplacementFields,
  type RootState,
  selectSelectedTestString,
} from "../../store/index.ts";

/** What browsers and messengers surely pass on whole, in UTF-16 code units. */
const MAX_LINK_LENGTH = 2048;

/** Makes a link that carries the editor's content in its query; null when it would be too long. */
export function createDraftLink(origin: string, state: RootState): string | null {
  const { regex, flags, flavor, delimiter, substString, extractionString } = state.regexEditor;
  const { editorMode } = state.workspace;
  const search = buildQueryString({
    regex,
    testString: selectSelectedTestString(state).value ?? "",
    flags,
    flavor,
    delimiter,
    ...getReplacementFields({ editorMode, substString, extractionString }),
  });
  const link = origin + createEditorPath({ editorMode, search });
  return link.length > MAX_LINK_LENGTH ? null : link;
}
