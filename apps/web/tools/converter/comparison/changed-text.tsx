import type { Span, Token } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { Fragment } from "react";
import { RegexTokenText } from "../../../regex-display/index.ts";
import { WhitespaceText } from "../../../ui/index.ts";

interface ChangedTextProps {
  text: string;
  /** Where the text lies; absent for flags and delimiters. */
  position?: Span;
  tokens: readonly Token[];
  /** The parts of the text that belong to the changed construct itself. */
  owned: readonly Span[];
}

/** One side of a change, without what only stands within the changed construct. */
export function ChangedText({ text, position, tokens, owned }: ChangedTextProps) {
  if (text === "") return t("(empty)");
  if (!position || tokens.length === 0) {
    return (
      <code>
        <WhitespaceText minimal text={text} mode="remove-newlines" />
      </code>
    );
  }
  const ends = [position.start, ...owned.map(({ end }) => end)];
  return (
    <code>
      {owned.map((part, index) => (
        <Fragment key={part.start}>
          {part.start > ends[index]! && "…"}
          <RegexTokenText tokens={cutTokens(tokens, part)} mode="remove-newlines" />
        </Fragment>
      ))}
      {position.end > ends.at(-1)! && "…"}
    </code>
  );
}

/** The tokens within a part of the text; one that reaches beyond it is cut. */
function cutTokens(tokens: readonly Token[], { start, end }: Span): Token[] {
  return tokens
    .filter(({ position }) => position.start < end && position.end > start)
    .map((token) => {
      const { position, string } = token;
      const from = Math.max(0, start - position.start);
      return { ...token, string: string.slice(from, end - position.start) };
    });
}
