import { Check, Undo2 } from "lucide-react";
import { useAppSelector } from "../../store/index.ts";
import { IconButton } from "../../ui/index.ts";
import { selectAssistantBusy } from "../state/assistant-selectors.ts";

interface ApplyUndoButtonProps {
  isApplied: boolean;
  applyLabel: string;
  undoLabel: string;
  onApply: () => void;
  onUndo: () => void;
}

/** Takes a proposal into the editor, then out of it again. Rests while the assistant is at work. */
export function ApplyUndoButton({
  isApplied,
  applyLabel,
  undoLabel,
  onApply,
  onUndo,
}: ApplyUndoButtonProps) {
  const isBusy = useAppSelector(selectAssistantBusy);
  return isApplied ? (
    <IconButton
      variant="ghost"
      icon={Undo2}
      tooltip={undoLabel}
      disabled={isBusy}
      onClick={onUndo}
    />
  ) : (
    <IconButton
      color="primary"
      shape="square"
      icon={Check}
      tooltip={applyLabel}
      disabled={isBusy}
      onClick={onApply}
    />
  );
}
