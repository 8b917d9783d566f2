/*
 * Renders one message of the conversation in one of two shapes, chosen by its role. An answer
 * shows its markdown, a warning that names the parts that could not be read, and then whatever
 * children it was given. A question shows its plain text with the time, the target and the
 * attachments.
 */
import { type TextKey, t } from "@sievelab/translations";
import type { ReactNode, Ref } from "react";
import { formatDate } from "../../page/index.ts";
import { Callout, LazyMarkdownContainer } from "../../ui/index.ts";
import { AttachmentChips } from "../composer/attachment-chips.tsx";
import type { AssistantMessage } from "../state/assistant-records.ts";
import styles from "./conversation-message.module.css";

/** Members of an answer as the interface calls them; layers have names of their own. */
const memberLabels: Record<string, TextKey> = {
  regex: "Regex",
  flags: "Regex",
  replacement: "Replacement",
  tests: "Unit tests",
  testStrings: "Test strings",
  layers: "Layers",
};

/**
 * Regex and flags share a label, and the set merges them: regex, flags and tests become "Regex and
 * Unit tests" in English. Names without a label are listed as they are. The page's `lang` must be
 * a valid language tag, or `Intl.ListFormat` throws.
 */
function listUnread(names: string[]): string {
  const labels = names.map((name) => {
    const label = memberLabels[name];
    return label ? t(label) : name;
  });
  return new Intl.ListFormat(document.documentElement.lang).format(new Set(labels));
}

interface ConversationMessageProps {
  message: AssistantMessage;
  /**
   * Set on the article in both shapes; the conversation scrolls to that element.
   */
  ref?: Ref<HTMLElement>;
  /** What the answer proposes. */
  children?: ReactNode;
}

/** One message: the user's own as it was typed, an answer with its markup. */
export function ConversationMessage({ message, ref, children }: ConversationMessageProps) {
  if (message.role === "assistant") {
    return (
      <article ref={ref} aria-label={t("Assistant reply")} className={styles.message}>
        <LazyMarkdownContainer>{message.content}</LazyMarkdownContainer>
        {message.unread.length > 0 && (
          <Callout tone="warning">
            {t(
              "Part of this suggestion could not be read: {1}. Ask for it again.",
              listUnread(message.unread),
            )}
          </Callout>
        )}
        {children}
      </article>
    );
  }
  // The children are left out here, so a suggestion card passed to a question is not shown.
  const { content, sentAt, target, attachments } = message;
  return (
    <article ref={ref} aria-label={t("Your message")} className={styles.question}>
      <p>{content}</p>
      <time>{formatDate(sentAt, "HH:mm")}</time>
      <div className={styles.attachments}>
        {target && <span className={styles.target}>{target}</span>}
        <AttachmentChips attachments={attachments} />
      </div>
    </article>
  );
}
