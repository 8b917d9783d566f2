import { type HTMLAttributes, memo, type ReactNode } from "react";
import { useUiEnvironment } from "../ui-environment.tsx";
import styles from "./whitespace-marks.module.css";
import {
  getCharacterLabel,
  LINE_BREAK_SIGN,
  splitWhitespace,
  type WhitespaceMode,
} from "./whitespace-runs.ts";

/** Marks a tab, for the text editors, which draw their text themselves. */
export const tabClass = styles.tab!;

/** A single space between two words says little; others are what one looks for. */
function getSpaceClass(run: string, before: string, after: string) {
  return run === " " && before && after ? styles.space : styles.tellingSpace;
}

function markRun(pieces: readonly string[], index: number, mode: WhitespaceMode): ReactNode {
  const [before = "", run = "", after = ""] = pieces.slice(index - 1, index + 2);
  const key = `special-char-${(index - 1) / 2}`;
  if (run === "\n") {
    return mode === "standard" ? (
      <span key={key} className={styles.lineBreak} data-content={LINE_BREAK_SIGN}>
        {run}
      </span>
    ) : (
      <span key={key} className={styles.lineBreakSign}>
        {LINE_BREAK_SIGN}
      </span>
    );
  }
  if (run.startsWith(" ") || run.startsWith("\t")) {
    const className = run.startsWith("\t") ? styles.tab : getSpaceClass(run, before, after);
    return (
      <span key={key} className={className}>
        {run}
      </span>
    );
  }
  return (
    <span key={key} className={styles.control} data-content={getCharacterLabel(run)}>
      <span>{run}</span>
    </span>
  );
}

interface VisualizerProps {
  text: string;
  className?: string;
  /** Gives a text without marks bare, without an element of its own. */
  minimal?: boolean;
  mode?: WhitespaceMode;
}

/** A text of the user in which blanks and invisible characters can be seen. */
export const WhitespaceVisualizer = memo(function WhitespaceVisualizer({
  text,
  className,
  minimal = false,
  mode = "standard",
}: VisualizerProps) {
  const pieces = splitWhitespace(text, mode);
  if (pieces.length === 1) {
    return minimal ? pieces[0] : <span className={className}>{pieces[0]}</span>;
  }
  const marked = pieces.map((piece, index) => (index % 2 ? markRun(pieces, index, mode) : piece));
  return className ? <span className={className}>{marked}</span> : marked;
});

interface WhitespaceTextProps extends HTMLAttributes<HTMLSpanElement> {
  text: string;
  minimal?: boolean;
  mode?: WhitespaceMode;
}

/** A text of the user, its whitespace marked when the user wants to see it. */
export function WhitespaceText({
  text,
  minimal = false,
  mode = "standard",
  ...rest
}: WhitespaceTextProps) {
  const { displayWhitespace } = useUiEnvironment();
  const shown =
    displayWhitespace || mode !== "standard" ? (
      <WhitespaceVisualizer
        text={text}
        minimal
        mode={displayWhitespace ? mode : "only-remove-newlines"}
      />
    ) : (
      text
    );
  return minimal ? shown : <span {...rest}>{shown}</span>;
}
