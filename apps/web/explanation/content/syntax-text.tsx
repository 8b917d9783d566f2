import type { ReactNode } from "react";
import { WhitespaceText } from "../../ui/index.ts";
import styles from "./content.module.css";
import { nameBlanks } from "./name-blanks.ts";

interface SyntaxTextProps {
  children: ReactNode;
  /** The element to draw it as. */
  element?: "span" | "code";
}

/** A name or a keyword of regex syntax within a sentence. */
export function SyntaxKeyword({ children, element: Tag = "span" }: SyntaxTextProps) {
  return <Tag className={styles.keyword}>{children}</Tag>;
}

/** A piece of a pattern within a sentence, as an example. */
export function SyntaxSample({ children, element: Tag = "span" }: SyntaxTextProps) {
  return (
    <Tag className={styles.sample}>
      {typeof children === "string" ? <WhitespaceText minimal text={children} /> : children}
    </Tag>
  );
}

/** Characters that stand for themselves, within a sentence. */
export function LiteralText({ text }: { text: string }) {
  const name = nameBlanks(text);
  return (
    <WhitespaceText
      {...(name && { role: "img", "aria-label": name })}
      className={styles.literal}
      text={text}
      mode="remove-newlines"
    />
  );
}
