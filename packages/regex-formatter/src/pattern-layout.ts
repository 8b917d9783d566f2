import { type GroupToken, isExtendedMode, isLookaround, type Token } from "@sievelab/regex-parser";

/** A part of a sequence. Texts hold their quantifier. */
export type LayoutItem =
  | {
      kind: "atom";
      role: "literal" | "class" | "anchor" | "other";
      text: string;
      followsWhitespace: boolean;
      isQuantified: boolean;
      /** Short enough to stand close to its neighbours. */
      isCompact: boolean;
    }
  | { kind: "comment"; isLine: boolean; text: string }
  /** A group in which spaces count: it stays as it is. */
  | { kind: "verbatim"; text: string }
  | {
      kind: "group";
      role: "assertion" | "definition" | "non-capturing" | "ordinary";
      openText: string;
      closeText: string;
      isQuantified: boolean;
      alternatives: readonly Sequence[];
    };

export type Sequence = readonly LayoutItem[];

/** A longer character class has a space around it, in characters. */
const MAX_COMPACT_CLASS_LENGTH = 10;

/** Whether free spacing is in force behind the token. */
export function isExtended({ stateData }: Token): boolean {
  return isExtendedMode(stateData.flags.after);
}

function isIgnoredWhitespace(token: Token | undefined): boolean {
  return token?.type === "text" && token.ignoreToken;
}

/** Whether the token is part of what is laid out. */
export function isSignificant(token: Token): boolean {
  return !isIgnoredWhitespace(token) && !(token.type === "alternator" && token.invisible);
}

function followsWhitespace({ previousToken: { physical }, position }: Token): boolean {
  // Several tokens that were read as one share the one before them.
  return isIgnoredWhitespace(physical) && physical?.position.end === position.start;
}

/**
 * Reads the tokens of one alternative. What belongs to an opener, its end and its quantifiers, stands in the
 * same list; so may the tokens inside, which are passed over with it.
 */
export function layOutSequence(tokens: readonly Token[], source: string): Sequence {
  const items: LayoutItem[] = [];
  let index = 0;

  /** Takes the quantifier of a token whose last part stands at an index, and goes on behind it. */
  function takeQuantifier(token: Token, lastIndex: number): string {
    index = lastIndex + 1;
    const { quantifier } = token;
    if (!quantifier) return "";
    const parts = [quantifier, quantifier.modifierToken, ...quantifier.multiplierTokens];
    const indexes = parts
      .map((part) => (part ? tokens.indexOf(part, lastIndex + 1) : -1))
      .filter((found) => found >= 0);
    if (indexes.length === 0) return "";
    const end = Math.max(...indexes);
    index = end + 1;
    const suffix = tokens.slice(lastIndex + 1, end + 1);
    if (suffix.length === indexes.length) return suffix.map(({ string }) => string).join("");
    // What stands between, such as a comment, goes with it.
    return source.slice(tokens[lastIndex]!.position.end, tokens[end]!.position.end).trimStart();
  }

  while (index < tokens.length) {
    const token = tokens[index]!;
    const start = token.position.start;
    const common = { followsWhitespace: followsWhitespace(token) };
    if (token.type === "group" && !token.isClosing) {
      const close = token.closeGroup ?? token;
      const quantifier = takeQuantifier(token, tokens.indexOf(close, index));
      items.push(layOutGroup(token, close, quantifier, source));
    } else if (token.type === "char-class" && token.kind === "left-bracket") {
      const close = token.closeClass ?? token;
      const text = source.slice(start, close.position.end);
      const quantifier = takeQuantifier(token, tokens.indexOf(close, index));
      const isSimple =
        !token.classModifiers?.size && !token.children?.some(({ type }) => type === "char-class");
      items.push({
        ...{ kind: "atom", role: "class", text: text + quantifier, ...common },
        isQuantified: quantifier !== "",
        isCompact: isSimple && text.length <= MAX_COMPACT_CLASS_LENGTH,
      });
    } else if (token.type === "comment") {
      items.push({ kind: "comment", isLine: token.kind === "line", text: token.comment });
      index += 1;
    } else if (isLiteral(token)) {
      let text = "";
      let quantifier = "";
      for (let next: Token | undefined = token; next && isLiteral(next); next = tokens[index]) {
        if (text !== "" && followsWhitespace(next)) text += " ";
        quantifier = takeQuantifier(next, index);
        text += next.string + quantifier;
        if (quantifier !== "") break;
      }
      items.push({
        ...{ kind: "atom", role: "literal", text, ...common },
        isQuantified: quantifier !== "",
        isCompact: true,
      });
    } else if (token.type === "group" || token.type === "char-class") {
      index += 1;
    } else {
      const quantifier = takeQuantifier(token, index);
      items.push({
        ...{ kind: "atom", text: token.string + quantifier, ...common },
        role: token.type === "meta" && token.kind === "anchor" ? "anchor" : "other",
        isQuantified: quantifier !== "",
        isCompact: true,
      });
    }
  }
  return items;
}

function isLiteral({ type }: Token): boolean {
  return type === "text" || type === "text-escape";
}

const groupRoles: Partial<Record<GroupToken["kind"], "definition" | "non-capturing">> = {
  "define-structure": "definition",
  "non-capturing": "non-capturing",
};

function layOutGroup(
  open: GroupToken,
  close: Token,
  quantifier: string,
  source: string,
): LayoutItem {
  const { start } = open.position;
  // A lookaround that is a condition belongs to the opener.
  const openEnd = open.condition?.closeGroup?.position.end ?? open.position.end;
  const alternatives = (open.children ?? [])
    .filter((child) => child.type === "alternator")
    .map((alternator) =>
      alternator.children.filter(
        (token) => isSignificant(token) && token.position.start >= openEnd,
      ),
    );
  const isFree =
    isExtended(open) &&
    alternatives.flat().every((token) => token.type === "group" || isExtended(token));
  if (!isFree) {
    return { kind: "verbatim", text: source.slice(start, close.position.end) + quantifier };
  }
  return {
    kind: "group",
    role: isLookaround(open) ? "assertion" : (groupRoles[open.kind] ?? "ordinary"),
    openText: source.slice(start, openEnd),
    closeText: close.string + quantifier,
    isQuantified: quantifier !== "",
    alternatives: alternatives.map((tokens) => layOutSequence(tokens, source)),
  };
}

/** Parts the tokens of a stretch of the pattern by the bars that stand in no group. */
export function splitAlternatives(tokens: readonly Token[]): Token[][] {
  const bars = tokens.filter(
    (token) => token.type === "alternator" && token.kind === "pattern" && !token.invisible,
  );
  const edges = [-1, ...bars.map((bar) => tokens.indexOf(bar)), tokens.length];
  return edges
    .slice(1)
    .map((edge, index) => tokens.slice(edges[index]! + 1, edge).filter(isSignificant));
}
