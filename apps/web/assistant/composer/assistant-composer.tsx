/*
 * Takes the user's question and sends it, with the attachment controls and the allowance meter
 * beneath the text field. The prompt lives in the store, so askAssistant is handed the store
 * alone. A single status decides whether sending is possible, what the button's tooltip says and
 * whether a stop button replaces it. The field also takes the keyboard focus, either when it first
 * appears or when the state asks for it.
 */
import { t } from "@sievelab/translations";
import { ArrowUp, Square } from "lucide-react";
import { type KeyboardEvent, useEffect, useRef } from "react";
import { formatDate } from "../../page/index.ts";
import { isKeyboardHeld } from "../../shortcuts/index.ts";
import { useAppDispatch, useAppSelector, useAppStore } from "../../store/index.ts";
import { IconButton } from "../../ui/index.ts";
import { askAssistant } from "../asking/ask-assistant.ts";
import type { AssistantState } from "../state/assistant-records.ts";
import {
  type AssistantStatus,
  selectAssistantMode,
  selectAssistantStatus,
  useAssistant,
} from "../state/assistant-selectors.ts";
import {
  assistantComposerFocused,
  assistantPromptChanged,
  assistantRequestCancelled,
} from "../state/assistant-slice.ts";
import { AllowanceMeter } from "./allowance-meter.tsx";
import { AssistantAttachments } from "./assistant-attachments.tsx";
import styles from "./assistant-composer.module.css";
import { PipelineScopePicker } from "./pipeline-scope-picker.tsx";

/** Says what the button does, or until when it rests. */
function describeSending(
  status: AssistantStatus,
  { cooldown, usage }: Pick<AssistantState, "cooldown" | "usage">,
): string {
  // The statuses left after this line are the three that have an entry in the record below.
  if (status === "ready" || status === "busy") return t("Send");
  const [reason, end] = {
    cooldown: [t("Wait before sending another request."), cooldown],
    "day-limit": [t("AI allowance reached."), usage.resetDay],
    "month-limit": [t("AI allowance reached."), usage.resetMonth],
  }[status];
  // If no end is known, the reason stands alone, without a time.
  return end
    ? `${reason} ${t("Available at {1}.", formatDate(end, "YYYY-MM-DD HH:mm:ss"))}`
    : `${reason}`;
}

/** Takes the question, with what goes along. */
export function AssistantComposer() {
  const store = useAppStore();
  const dispatch = useAppDispatch();
  const input = useRef<HTMLTextAreaElement>(null);
  const prompt = useAssistant((assistant) => assistant.prompt);
  const cooldown = useAssistant((assistant) => assistant.cooldown);
  const usage = useAssistant((assistant) => assistant.usage);
  const focusRequested = useAssistant((assistant) => assistant.focusRequested);
  const status = useAppSelector(selectAssistantStatus);
  const isPipeline = useAppSelector(selectAssistantMode) === "pipeline";
  const isThinking = status === "busy";
  // A prompt of nothing but whitespace cannot be sent.
  const canSend = status === "ready" && prompt.trim() !== "";

  // Marks the first run of the effect. A ref serves here because changing it must not cause
  // another render.
  const isComing = useRef(true);
  useEffect(() => {
    // Whoever has gone on elsewhere while the panel was coming keeps the keys there.
    const isWanted = isComing.current ? isKeyboardHeld() : focusRequested;
    // From the second run on, only focusRequested decides about the focus.
    isComing.current = false;
    if (isWanted) input.current?.focus();
    // Dispatched even if the focus was not taken, so a request made while the panel was coming
    // does not stay unanswered.
    if (focusRequested) dispatch(assistantComposerFocused());
  }, [focusRequested, dispatch]);

  function handleKeyDown(event: KeyboardEvent): void {
    // Shift+Enter keeps its line break, and an Enter that confirms an input method's composition
    // must not send half a word.
    if (event.key !== "Enter" || event.shiftKey || event.nativeEvent.isComposing) return;
    event.preventDefault();
    // The default is already prevented, so Enter adds no line break even when sending is not
    // possible. Repeats of a held key are ignored, or one long press could ask more than once.
    if (!event.repeat && canSend) void askAssistant(store);
  }

  return (
    <div className={styles.composer}>
      <textarea
        ref={input}
        rows={3}
        aria-label={t("Ask the AI assistant")}
        placeholder={t("How can I help?")}
        value={prompt}
        readOnly={isThinking}
        onChange={({ target }) => dispatch(assistantPromptChanged(target.value))}
        onKeyDown={handleKeyDown}
      />
      <div className={styles.tools}>
        <AssistantAttachments />
        {isPipeline && <PipelineScopePicker />}
        <span className={styles.end}>
          <AllowanceMeter />
          {isThinking ? (
            <IconButton
              color="primary"
              shape="square"
              icon={Square}
              tooltip={t("Stop")}
              onClick={() => dispatch(assistantRequestCancelled())}
            />
          ) : (
            <IconButton
              color="primary"
              shape="square"
              icon={ArrowUp}
              aria-label={t("Send")}
              tooltip={describeSending(status, { cooldown, usage })}
              disabled={!canSend}
              onClick={() => void askAssistant(store)}
            />
          )}
        </span>
      </div>
    </div>
  );
}
