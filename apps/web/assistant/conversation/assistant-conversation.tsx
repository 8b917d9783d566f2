/*
 * Shows the messages, the pending question and the thinking indicator in one scrolling log, and
 * decides when that log scrolls by itself. `isFollowing` is the shared switch: a new request turns
 * it on, and each scroll event sets it anew by the distance to the end. While it is on, a new
 * entry is brought to the top of the view by `keepAtTop`, which then holds it there as it grows.
 * Each message is offered a suggestion card, which appears only under the answer that the
 * suggestion belongs to.
 */
import { t } from "@sievelab/translations";
import { useLayoutEffect, useRef } from "react";
import { useAppSelector } from "../../store/index.ts";
import { DocumentedHint } from "../documented-hint.tsx";
import { PipelineSuggestionCard } from "../proposals/pipeline-suggestion-card.tsx";
import { RegexSuggestionCard } from "../proposals/regex-suggestion-card.tsx";
import { SuggestionFrame } from "../proposals/suggestion-frame.tsx";
import {
  type AssistantMode,
  selectAssistantMode,
  useAssistant,
} from "../state/assistant-selectors.ts";
import styles from "./assistant-conversation.module.css";
import { ConversationMessage } from "./conversation-message.tsx";
import { ThinkingIndicator } from "./thinking-indicator.tsx";

/** How near to the end the view follows what comes, in pixels. */
const FOLLOWING_DISTANCE = 48;

function Introduction({ mode }: { mode: AssistantMode }) {
  return (
    <div className={styles.introduction}>
      {mode === "regex" ? (
        <>
          <p>
            {t(
              "Ask about regex concepts, refine a pattern, substitution or extraction, or create test strings and unit tests.",
            )}
          </p>
          <DocumentedHint
            text="Attach your examples with the paperclip to guide suggestions. See the {1} for examples."
            textWithoutLink="Attach your examples with the paperclip to guide suggestions."
          />
        </>
      ) : (
        <>
          <p>{t("Create or refine a text pipeline, or ask how its layers work.")}</p>
          <DocumentedHint
            text="Attach expected output for your full input with the paperclip. Select input text and choose Add context to share it. See the {1} for examples."
            textWithoutLink="Attach expected output for your full input with the paperclip. Select input text and choose Add context to share it."
          />
        </>
      )}
    </div>
  );
}

/** The card of the present mode's suggestion, under the answer that it came with. */
function Suggestion({ mode, messageIndex }: { mode: AssistantMode; messageIndex: number }) {
  // Both suggestions are read whatever the mode is, because hooks may not be called conditionally.
  const regex = useAssistant((assistant) => assistant.regex.suggestion);
  const pipeline = useAssistant((assistant) => assistant.pipeline.suggestion);
  const suggestion = mode === "regex" ? regex : pipeline;
  // This also covers a missing suggestion, whose index is undefined and so equals no message
  // index.
  if (suggestion?.messageIndex !== messageIndex) return null;
  return (
    <SuggestionFrame mode={mode}>
      {mode === "regex"
        ? regex && <RegexSuggestionCard suggestion={regex} />
        : pipeline && <PipelineSuggestionCard suggestion={pipeline} />}
    </SuggestionFrame>
  );
}

/**
 * Scrolls to an entry, and again whenever it grows, as an answer does while its markdown is read and its
 * proposal tried; until the user scrolls. Gives what ends it.
 */
function keepAtTop(view: HTMLElement, entry: HTMLElement): () => void {
  // Where the last automatic scroll ended; null until the first one, which therefore always
  // happens.
  let place: number | null = null;
  function scroll(): void {
    // When content shrinks, the browser pulls the view back to the last possible place, and that
    // is not the user's doing. With `place` 400 and a last place of 380, a `scrollTop` of 380
    // counts as unmoved. The tolerance of one pixel allows for fractional positions.
    const lastPlace = view.scrollHeight - view.clientHeight;
    const hasUserScrolled =
      place !== null && Math.abs(view.scrollTop - Math.min(place, lastPlace)) > 1;
    if (hasUserScrolled) return;
    view.scrollTop += entry.getBoundingClientRect().top - view.getBoundingClientRect().top;
    // Read back rather than computed, because the browser stops at the end of the content when the
    // entry cannot reach the top.
    place = view.scrollTop;
  }
  scroll();
  const observer = new ResizeObserver(scroll);
  observer.observe(entry);
  return () => observer.disconnect();
}

/** Everything that was said, with what the last proposal offers. */
export function AssistantConversation() {
  const mode = useAppSelector(selectAssistantMode);
  const messages = useAssistant((assistant) => assistant.messages);
  const activeRequest = useAssistant((assistant) => assistant.activeRequest);
  const log = useRef<HTMLDivElement>(null);
  const latest = useRef<HTMLElement>(null);
  const isFollowing = useRef(true);
  const pending = activeRequest?.message ?? null;
  const requestId = activeRequest?.requestId;

  // Must stay above the next effect. Layout effects of a component run in order, so a new question
  // is followed even when the user had scrolled away.
  useLayoutEffect(() => {
    if (requestId !== undefined) isFollowing.current = true;
  }, [requestId]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: scrolls when something was said
  useLayoutEffect(() => {
    const view = log.current;
    const entry = latest.current;
    if (!view || !isFollowing.current) return;
    // The returned function becomes the cleanup of the effect, so the observer of an earlier entry
    // is disconnected before another one starts.
    if (entry) return keepAtTop(view, entry);
    view.scrollTop = view.scrollHeight;
  }, [messages.length, pending]);

  function measureDistance(): void {
    const { scrollTop, scrollHeight, clientHeight } = log.current!;
    // With a height of 1000 and a view of 400, a `scrollTop` of 560 leaves 40 and follows, while
    // 500 leaves 100 and does not. Automatic scrolling fires this too, so an entry much longer
    // than the view turns following off until the next request or a return to the end. An observer
    // already running does not look at this flag.
    isFollowing.current = scrollHeight - scrollTop - clientHeight < FOLLOWING_DISTANCE;
  }

  return (
    <div
      ref={log}
      role="log"
      aria-label={t("AI conversation")}
      className={styles.log}
      onScroll={measureDistance}
    >
      {messages.length === 0 && !pending && <Introduction mode={mode} />}
      {messages.map((message, index) => (
        <ConversationMessage
          // biome-ignore lint/suspicious/noArrayIndexKey: messages are only ever added
          key={index}
          ref={!pending && index === messages.length - 1 ? latest : undefined}
          message={message}
        >
          <Suggestion mode={mode} messageIndex={index} />
        </ConversationMessage>
      ))}
      {pending && <ConversationMessage ref={latest} message={pending} />}
      {activeRequest && (
        <ThinkingIndicator
          key={activeRequest.requestId}
          mode={mode}
          startedAt={activeRequest.startedAt}
        />
      )}
    </div>
  );
}
