import type { Token } from "@sievelab/regex-parser";
import { memo } from "react";
import { joinClasses, WhitespaceText } from "../ui/index.ts";
import styles from "./regex-display.module.css";
import { toStyledTokenRuns } from "./styled-token-runs.ts";

interface RegexTokenTextProps {
  tokens: readonly Token[];
  className?: string;
}

/** A stretch of a pattern in the colours of the editor. */
export const RegexTokenText = memo(function RegexTokenText({
  tokens,
  className,
}: RegexTokenTextProps) {
  const runs = toStyledTokenRuns(tokens);
  if (runs.length === 0) return null;
  return (
    <span className={joinClasses(styles.tokens, className)}>
      {runs.map(({ string, style, position }) => (
        <WhitespaceText
          key={position.start}
          className={style}
          minimal={style === undefined}
          text={string}
        />
      ))}
    </span>
  );
});
