/*
 * Draws tokens as one span with a piece of text for each run, after `toStyledTokenRuns` has joined
 * neighbours of the same look. A run without a style is drawn as `minimal`, and its start in the
 * pattern serves as its key.
 */
import type { Token } from "@sievelab/regex-parser";
import { type ComponentProps, memo } from "react";
import { joinClasses, WhitespaceText } from "../ui/index.ts";
import styles from "./regex-display.module.css";
import { toStyledTokenRuns } from "./styled-token-runs.ts";

interface RegexTokenTextProps {
  tokens: readonly Token[];
  className?: string;
  mode?: ComponentProps<typeof WhitespaceText>["mode"];
}

/** A stretch of a pattern in the colours of the editor. */
export const RegexTokenText = memo(function RegexTokenText({
  tokens,
  className,
  mode,
}: RegexTokenTextProps) {
  const runs = toStyledTokenRuns(tokens);
  // Empty tokens make no runs, so an empty pattern leaves no wrapper span behind.
  if (runs.length === 0) return null;
  return (
    <span className={joinClasses(styles.tokens, className)}>
      {runs.map(({ string, style, position }) => (
        <WhitespaceText
          key={position.start}
          className={style}
          minimal={style === undefined}
          text={string}
          mode={mode}
        />
      ))}
    </span>
  );
});
