import { type Extension, Prec } from "@codemirror/state";
import { Decoration, type DecorationSet, ViewPlugin } from "@codemirror/view";
import type { Token } from "@sievelab/regex-parser";
import { paintedStretchField } from "./painted-stretch.ts";
import { getParseResult } from "./parse-field.ts";

interface Part {
  start: number;
  end: number;
}

/** In UTF-16 code units; a longer part would leave too much of a row empty. */
const LONGEST_PART = 24;

/**
 * Of a long pattern only a stretch around what can be seen has marks. Rows end elsewhere once it begins
 * elsewhere, so it does that in steps of this length.
 */
const STEP = 2000;

/** What is read together with the token before it. */
const followers: ReadonlySet<Token["type"]> = new Set<Token["type"]>([
  "quantifier",
  "quantifier-modifier",
  "quantifier-multiplier",
  "alternator",
]);

function isOpener(token: Token): boolean {
  return token.type === "group" && !token.isClosing;
}

function isInWord(token: Token): boolean {
  return token.type === "text" && token.kind === "plain" && /^\w/.test(token.string);
}

function belongsTo(previous: Token, token: Token): boolean {
  return (
    followers.has(token.type) ||
    (token.type === "group" && token.isClosing === true) ||
    isOpener(previous) ||
    (isInWord(previous) && isInWord(token))
  );
}

/** Where a class or group ends that begins with a token; null for other tokens. */
function getClosingEnd(token: Token): number | null {
  if (token.type === "char-class") return token.closeClass?.position.end ?? null;
  if (token.type === "group") return token.closeGroup?.position.end ?? null;
  return null;
}

/**
 * Parts a pattern as a person would break it: a quantifier stays with what it repeats, a parenthesis
 * with what it holds, and a word, a class and a short group stay whole.
 */
export function findUnbrokenParts(tokens: readonly Token[]): Part[] {
  const parts: Part[] = [];
  let previous: Token | undefined;
  let wholeUntil = 0;
  for (const token of tokens) {
    const { start, end } = token.position;
    if (token.string === "") continue;
    const last = parts.at(-1);
    const staysTogether = previous && (start < wholeUntil || belongsTo(previous, token));
    if (last && staysTogether && end - last.start <= LONGEST_PART) last.end = end;
    // A row can end after a blank only where that belongs to no part.
    else if (token.string !== " ") parts.push({ start, end });
    const closingEnd = getClosingEnd(token);
    if (closingEnd && closingEnd - start <= LONGEST_PART) {
      wholeUntil = Math.max(wholeUntil, closingEnd);
    }
    previous = token;
  }
  return parts.filter(({ start, end }) => end - start <= LONGEST_PART);
}

/** In turns, since neighbours of one kind would share an element. */
const marks = ["odd", "even"].map((part) =>
  Decoration.mark({ class: "unbroken", attributes: { "data-part": part } }),
);

/** Has long patterns go on in the next row between their parts. */
export const unbrokenParts: Extension = Prec.lowest(
  // With the lowest precedence their elements hold all others, which would cut them into pieces.
  ViewPlugin.define(
    ({ state }) => {
      const mark = (present: typeof state): DecorationSet => {
        const { length } = present.doc;
        const { from, to } = present.field(paintedStretchField);
        const first = from - (from % STEP);
        return Decoration.set(
          findUnbrokenParts(getParseResult(present).tokens)
            .filter(({ start, end }) => end > first && start < to && end <= length)
            .map(({ start, end }, index) => marks[index % 2]!.range(start, end)),
        );
      };
      return {
        decorations: mark(state),
        update({ startState, state: present }) {
          const isSame =
            getParseResult(startState) === getParseResult(present) &&
            startState.field(paintedStretchField) === present.field(paintedStretchField);
          if (!isSame) this.decorations = mark(present);
        },
      };
    },
    { decorations: ({ decorations }) => decorations },
  ),
);
