import { t } from "@sievelab/translations";
import { type Ref, useLayoutEffect, useRef } from "react";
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

interface SuggestionProps {
  mode: AssistantMode;
  messageIndex: number;
  ref: Ref<HTMLDivElement>;
}

/** The card of the present mode's suggestion, under the answer that it came with. */
function Suggestion({ mode, messageIndex, ref }: SuggestionProps) {
  const regex = useAssistant((assistant) => assistant.regex.suggestion);
  const pipeline = useAssistant((assistant) => assistant.pipeline.suggestion);
  const suggestion = mode === "regex" ? regex : pipeline;
  if (suggestion?.messageIndex !== messageIndex) return null;
  return (
    <SuggestionFrame ref={ref} mode={mode}>
      {mode === "regex"
        ? regex && <RegexSuggestionCard suggestion={regex} />
        : pipeline && <PipelineSuggestionCard suggestion={pipeline} />}
    </SuggestionFrame>
  );
}

/** Everything that was said, with what the last proposal offers. */
export function AssistantConversation() {
  const mode = useAppSelector(selectAssistantMode);
  const messages = useAssistant((assistant) => assistant.messages);
  const activeRequest = useAssistant((assistant) => assistant.activeRequest);
  const hasCheck = useAssistant(({ regex, pipeline }) =>
    Boolean(
      mode === "regex"
        ? regex.suggestion?.verification
        : pipeline.suggestion?.candidate.verification,
    ),
  );
  const log = useRef<HTMLDivElement>(null);
  const latest = useRef<HTMLElement>(null);
  const card = useRef<HTMLDivElement>(null);
  const isFollowing = useRef(true);
  /** Where the view was scrolled to last without the user. */
  const followedTo = useRef(-1);
  const pending = activeRequest?.message ?? null;
  const requestId = activeRequest?.requestId;

  useLayoutEffect(() => {
    if (requestId !== undefined) isFollowing.current = true;
  }, [requestId]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: scrolls when something was said or tried
  useLayoutEffect(() => {
    const entry = latest.current;
    function follow(): void {
      const view = log.current;
      if (!view || !isFollowing.current) return;
      view.scrollTop = entry
        ? view.scrollTop + entry.getBoundingClientRect().top - view.getBoundingClientRect().top
        : view.scrollHeight;
      if (hasCheck) card.current?.scrollIntoView({ block: "nearest" });
      followedTo.current = view.scrollTop;
      measureDistance(view);
    }
    follow();
    if (!entry) return;
    // An answer gets its height when its markdown has been read.
    const observer = new ResizeObserver(follow);
    observer.observe(entry);
    return () => observer.disconnect();
  }, [messages.length, pending, hasCheck]);

  function measureDistance({ scrollTop, scrollHeight, clientHeight }: Element): void {
    isFollowing.current = scrollHeight - scrollTop - clientHeight < FOLLOWING_DISTANCE;
  }

  return (
    <div
      ref={log}
      role="log"
      aria-label={t("AI conversation")}
      className={styles.log}
      onScroll={({ currentTarget }) => {
        // The event comes later than the scrolling, when an answer can have grown.
        if (currentTarget.scrollTop !== followedTo.current) measureDistance(currentTarget);
      }}
    >
      {messages.length === 0 && !pending && <Introduction mode={mode} />}
      {messages.map((message, index) => (
        <ConversationMessage
          // biome-ignore lint/suspicious/noArrayIndexKey: messages are only ever added
          key={index}
          ref={!pending && index === messages.length - 1 ? latest : undefined}
          message={message}
        >
          <Suggestion ref={card} mode={mode} messageIndex={index} />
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
