import { t } from "@sievelab/translations";
import { type ClipboardEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import type { MatchGroup } from "../engines/index.ts";
import { BaseButton, WhitespaceText } from "../ui/index.ts";
import styles from "./match-list.module.css";

/** Characters of which a few always fit into a row. */
const SHORT_LENGTH = 20;
/** More characters and line breaks than a folded content has room for. */
const FOLDED_LENGTH = 2500;
const FOLDED_LINES = 6;
/** Characters that an open content gains each time its end comes into view. */
const PIECE_LENGTH = 5000;

interface GroupContentProps extends Pick<MatchGroup, "isParticipating" | "content"> {
  id?: string;
}

/** What a group holds: its first five rows, and all of it once they were pressed. */
export function GroupContent({ id, isParticipating, content }: GroupContentProps) {
  if (!isParticipating) {
    return (
      <span id={id} className={styles.hint}>
        {t("group did not participate in match")}
      </span>
    );
  }
  if (content === "") {
    return (
      <em id={id} className={styles.hint}>
        {t("empty string")}
      </em>
    );
  }
  return content.length <= SHORT_LENGTH && !content.includes("\n") ? (
    <code id={id} className={styles.content}>
      <WhitespaceText text={content} minimal />
    </code>
  ) : (
    <FoldedContent id={id} content={content} />
  );
}

function FoldedContent({ id, content }: Pick<GroupContentProps, "id" | "content">) {
  const element = useRef<HTMLElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  /** The last one that was seen to need more than five rows. */
  const [tallContent, setTallContent] = useState<string>();
  // A match may be as long as the text, and the browser would lay out all of it.
  const folded = content.slice(0, FOLDED_LENGTH).split("\n", FOLDED_LINES).join("\n");
  const isFoldable = isOpen || folded.length < content.length || content === tallContent;

  useLayoutEffect(() => {
    const { current } = element;
    if (!current || isFoldable) return;
    const observer = new ResizeObserver(() => {
      if (current.scrollHeight > current.clientHeight) setTallContent(content);
    });
    observer.observe(current);
    return () => observer.disconnect();
  }, [content, isFoldable]);

  function handleCopy(event: ClipboardEvent) {
    // Who selects all that is shown means all of the content.
    if (String(getSelection()).trim() !== element.current?.textContent.trim()) return;
    event.preventDefault();
    event.clipboardData.setData("text/plain", content);
  }

  const properties = { id, ref: element, className: styles.content, onCopy: handleCopy };
  if (!isFoldable) {
    return (
      <code {...properties}>
        <WhitespaceText text={folded} minimal />
      </code>
    );
  }
  return (
    <BaseButton
      {...properties}
      nativeButton={false}
      render={<code />}
      tabIndex={-1}
      aria-expanded={isOpen}
      onClick={() => {
        const isSelecting = getSelection()?.type === "Range";
        if (!isSelecting) setIsOpen(!isOpen);
      }}
    >
      {isOpen ? <GrowingText text={content} /> : <WhitespaceText text={folded} minimal />}
    </BaseButton>
  );
}

/** A text that is laid out only as far as somebody reads it. */
function GrowingText({ text }: { text: string }) {
  const [length, setLength] = useState(PIECE_LENGTH);
  const end = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    if (!end.current) return;
    const observer = new IntersectionObserver(([entry]) => {
      if (entry?.isIntersecting) setLength(length + PIECE_LENGTH);
    });
    observer.observe(end.current);
    return () => observer.disconnect();
  }, [length]);

  const pieces: string[] = [];
  for (let start = 0; start < Math.min(length, text.length); start += PIECE_LENGTH) {
    pieces.push(text.slice(start, start + PIECE_LENGTH));
  }
  return (
    <>
      {pieces.map((piece, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of one text never move
        <WhitespaceText key={index} text={piece} minimal />
      ))}
      {length < text.length && <span ref={end} />}
    </>
  );
}
