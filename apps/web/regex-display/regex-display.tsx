import { parseRegex, parseReplacement } from "@sievelab/regex-parser";
import type { RegexData } from "@sievelab/schemas";
import { useMemo } from "react";
import { getDelimiterPair, getRegexParserOptions } from "../engines/index.ts";
import { joinClasses } from "../ui/index.ts";
import styles from "./regex-display.module.css";
import { RegexTokenText } from "./regex-token-text.tsx";

/** The pattern to show. */
export interface RegexDisplayProps extends RegexData {
  /** Shown after the pattern, as in a command that replaces. */
  substitution?: string;
  className?: string;
}

/** Reads the pattern, and its replacement text by the groups of the pattern. */
function tokenize({ regex, substitution, flavor, flags, delimiter }: RegexDisplayProps) {
  const pattern = parseRegex(regex, getRegexParserOptions({ flavor, flags, delimiter }));
  if (substitution === undefined) return { pattern: pattern.tokens, replacement: null };
  const replacement = parseReplacement(substitution, pattern);
  return { pattern: pattern.tokens, replacement: replacement.tokens };
}

/** A pattern that is only looked at, as its flavour writes it. */
export function RegexDisplay(props: RegexDisplayProps) {
  const { regex, substitution, flavor, flags, delimiter, className } = props;
  const [opening, closing] = getDelimiterPair(flavor, delimiter);
  const { pattern, replacement } = useMemo(
    () => tokenize({ regex, substitution, flavor, flags, delimiter }),
    [regex, substitution, flavor, flags, delimiter],
  );
  return (
    <code className={joinClasses(styles.display, className)}>
      <span className={styles.delimiter}>
        {replacement && "s"}
        {opening}
      </span>
      <RegexTokenText tokens={pattern} />
      <span className={styles.delimiter}>{closing}</span>
      {replacement && (
        <>
          <RegexTokenText tokens={replacement} />
          <span className={styles.delimiter}>{closing}</span>
        </>
      )}
      <span className={styles.flags}>{flags}</span>
    </code>
  );
}
