/*
 * Wraps the content of a suggestion in a frame with a button that discards it and reports that.
 * The button rests while the assistant is busy.
 */
import { t } from "@sievelab/translations";
import { X } from "lucide-react";
import type { ReactNode } from "react";
import { useAppDispatch, useAppSelector } from "../../store/index.ts";
import { IconButton } from "../../ui/index.ts";
import { type AssistantMode, selectAssistantBusy } from "../state/assistant-selectors.ts";
import { pipelineSuggestionDiscarded, regexSuggestionDiscarded } from "../state/assistant-slice.ts";
import styles from "./suggestion-frame.module.css";
import { trackSuggestion } from "./track-suggestion.ts";

/** Lays a suggestion before the answer that it belongs to, where it can be put away. */
export function SuggestionFrame({ mode, children }: { mode: AssistantMode; children: ReactNode }) {
  const dispatch = useAppDispatch();
  const isBusy = useAppSelector(selectAssistantBusy);
  return (
    <div className={styles.frame}>
      <IconButton
        variant="ghost"
        className={styles.discard}
        icon={X}
        tooltip={t("Discard suggestion")}
        disabled={isBusy}
        onClick={() => {
          // Neither action is told which suggestion is meant, so `mode` has to be that of the one
          // shown inside.
          dispatch(mode === "regex" ? regexSuggestionDiscarded() : pipelineSuggestionDiscarded());
          // The target is "proposal" and not one of its parts, as the suggestion goes as a whole.
          trackSuggestion("discard", "proposal", mode);
        }}
      />
      {children}
    </div>
  );
}
