import type { Text } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { showToast } from "../../../page/index.ts";
import { Button, ToastActions } from "../../../ui/index.ts";

/** Long enough to look at the text first. */
const TIMEOUT_MS = 10_000;

/** Says that a file stands behind another text, which the user may have thought to replace. */
export function tellOfFormerText(view: EditorView, doc: Text, formerLength: number): void {
  const removeFormerText = () => {
    // By now the editor may hold another text.
    if (view.state.doc !== doc) return;
    view.dispatch({ changes: { from: 0, to: formerLength }, userEvent: "delete" });
    view.focus();
  };
  showToast(t("The text of the file was added behind the one that was there."), {
    id: "former-text",
    type: "info",
    timeout: TIMEOUT_MS,
    actions: (
      <ToastActions>
        <Button variant="text" text={t("Keep only the new text")} onClick={removeFormerText} />
      </ToastActions>
    ),
  });
}
