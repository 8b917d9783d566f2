import type { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { showToast } from "../../page/index.ts";
import { Button, ToastActions } from "../../ui/index.ts";
import { getDocumentText, replaceEditorText } from "../text-editor/index.ts";
import { type PatternSettings, settingsAlong } from "./pattern-editor/settings-history.ts";

/** Long enough to look at the matches first. */
const TIMEOUT_MS = 10_000;

/** Says that quotes or code around a pattern were left out, which may have belonged to it. */
export function tellOfPastedCode(
  view: EditorView,
  regex: string,
  text: string,
  before: PatternSettings,
): void {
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
