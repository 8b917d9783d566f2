import { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { type RefObject, useCallback, useState } from "react";
import { useNumberFormat } from "../../page/index.ts";
import { DialogRoot, PortalConfirmDialogPopup, TranslatedText } from "../../ui/index.ts";

interface LargePasteOptions {
  editor: RefObject<EditorView | null>;
  /** In UTF-16 code units. */
  maxSafePaste: number;
  onPaste?: (text: string, view: EditorView) => boolean;
}

/** Pastes texts unless the owner does, and asks first whether a very long one is meant. */
export function useLargePaste({ editor, maxSafePaste, onPaste }: LargePasteOptions) {
  const [pendingText, setPendingText] = useState<string | null>(null);
  const [isAsking, setIsAsking] = useState(false);
  const formatNumber = useNumberFormat();

  const handlePaste = useCallback(
    (event: ClipboardEvent, view: EditorView): boolean => {
      event.preventDefault();
      event.stopPropagation();
      const text = event.clipboardData?.getData("text/plain");
      if (!text) {
        // The editor itself would put nothing in the place of what is selected.
        console.warn("User pasted data but could not retrieve it");
      } else if (text.length >= maxSafePaste) {
        setPendingText(text);
        setIsAsking(true);
      } else if (!onPaste?.(text, view)) {
        insertText(view, text);
      }
      return true;
    },
    [maxSafePaste, onPaste],
  );

  function pastePendingText() {
    const view = editor.current;
    if (!view || pendingText === null || onPaste?.(pendingText, view)) return;
    insertText(view, pendingText, { x: "center", y: "center" });
  }

  const largePasteDialog = (
    <DialogRoot
      open={isAsking}
      onOpenChange={setIsAsking}
      onOpenChangeComplete={(isOpen) => {
        if (!isOpen) setPendingText(null);
      }}
    >
      <PortalConfirmDialogPopup
        title={t("Confirm paste of large text")}
        confirmText={t("Confirm")}
        isDanger
        closeOnConfirm
        onConfirmClick={pastePendingText}
      >
        <TranslatedText
          tag="p"
          text="You are pasting {1} characters into the text box, which may cause the performance and responsiveness of your browser to degrade."
          ph1={<strong>{formatNumber(pendingText?.length ?? null)}</strong>}
        />
        <TranslatedText
          tag="p"
          text="Click {1} to proceed with this action."
          ph1={<strong>{t("Confirm")}</strong>}
        />
      </PortalConfirmDialogPopup>
    </DialogRoot>
  );
  return { handlePaste, largePasteDialog };
}

/** Puts a text in the place of the selection and scrolls to where it ends. */
function insertText(
  view: EditorView,
  text: string,
  place?: Parameters<typeof EditorView.scrollIntoView>[1],
): void {
  view.dispatch({
    ...view.state.replaceSelection(view.state.toText(text)),
    userEvent: "input.paste",
  });
  // Only now: the editor scrolls no further than the text reached before the transaction.
  const { head } = view.state.selection.main;
  view.dispatch({ effects: EditorView.scrollIntoView(head, place) });
}
