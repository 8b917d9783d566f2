import type { EditorView } from "@codemirror/view";
import type { RegexData } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { showToast } from "../../page/index.ts";
import { type RegexPaste, readRegexLiteral, writeRegexLiteral } from "../../regex-display/index.ts";
import { Button, ToastActions } from "../../ui/index.ts";
import { getDocumentText, replaceEditorText } from "../text-editor/index.ts";
import { settingsAlong } from "./pattern-editor/settings-history.ts";

type Settings = Pick<RegexData, "flavor" | "flags" | "delimiter">;

/** Long enough to look at the matches first. */
const TIMEOUT_MS = 10_000;

export { writeRegexLiteral };

/**
 * Puts a pattern into the field without the source code that was pasted with it; false when the text is a
 * mere pattern. `onPaste` gets what came beside it.
 */
export function takePastedCode(
  view: EditorView,
  text: string,
  present: Settings,
  onPaste?: (paste: RegexPaste) => void,
): boolean {
  const paste = readRegexLiteral(text, present);
  if (!paste) return false;
  const { regex, delimiter, flags } = paste;
  const effects = settingsAlong.of({ flavor: present.flavor, delimiter, flags });
  replaceEditorText(view, regex, { effects });
  // Where the text was the same already, it is all selected still.
  view.dispatch({ selection: { anchor: view.state.doc.length }, scrollIntoView: true });
  onPaste?.(paste);
  if (paste.isGuess) tellOfPastedCode(view, regex, text, present);
  return true;
}

/** Says that quotes or code around a pattern were left out, which may have belonged to it. */
function tellOfPastedCode(view: EditorView, regex: string, text: string, before: Settings): void {
  const pasteAll = () => {
    // By now the field may show another pattern.
    if (getDocumentText(view.state) !== regex) return;
    replaceEditorText(view, text.trim(), { effects: settingsAlong.of(before) });
    view.focus();
  };
  showToast(t("Only the pattern was pasted, without the quotes or the code around it."), {
    id: "pasted-code",
    type: "info",
    timeout: TIMEOUT_MS,
    actions: (
      <ToastActions>
        <Button variant="text" text={t("Paste all of it")} onClick={pasteAll} />
      </ToastActions>
    ),
  });
}
