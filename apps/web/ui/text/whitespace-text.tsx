import { type HTMLAttributes, memo, type ReactNode } from "react";
import { useUiEnvironment } from "../ui-environment.tsx";
import styles from "./whitespace-marks.module.css";
import {
  getCharacterLabel,
  LINE_BREAK_SIGN,
  splitWhitespace,
  type WhitespaceMode,
} from "./whitespace-runs.ts";

/** How the text editors, which draw their text themselves, mark a tab. */
export const tabClass = styles.tab!;
/** Makes the spaces of a text visible, which it sets in the code font. */
export const visibleSpacesClass = styles.visibleSpaces!;
/** Makes a single space as plain as several are. */
export const tellingSpaceClass = styles.tellingSpace!;

const blankClasses: Record<string, string | undefined> = { " ": tellingSpaceClass, "\t": tabClass };

function markRun(run: string, mode: WhitespaceMode, key: string): ReactNode {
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
  const blankClass = blankClasses[run[0]!];
  if (blankClass) {
    return (
      <span key={key} className={blankClass}>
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

/** A text of the user in which blanks and invisible characters can be seen. */
export const WhitespaceVisualizer = memo(function WhitespaceVisualizer({
  text,
  mode,
}: {
  text: string;
  mode: WhitespaceMode;
}) {
  const pieces = splitWhitespace(text, mode);
  const marked = pieces.map((piece, index) =>
    index % 2 ? markRun(piece, mode, `special-char-${(index - 1) / 2}`) : piece,
  );
  const hasSpaces = mode !== "only-remove-newlines" && text.includes(" ");
  return hasSpaces ? <span className={visibleSpacesClass}>{marked}</span> : marked;
});

interface WhitespaceTextProps extends HTMLAttributes<HTMLSpanElement> {
  text: string;
  /** Gives the text without an element of its own around it. */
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
      <WhitespaceVisualizer text={text} mode={displayWhitespace ? mode : "only-remove-newlines"} />
    ) : (
      text
    );
  return minimal ? shown : <span {...rest}>{shown}</span>;
}
