import type { RegexFlavor, Token } from "@sievelab/regex-parser";
import { getLiteralCodePoint } from "../sets/token-sets.ts";

/** The most rounds that grep and sed count. */
const MOST_ROUNDS = 32_767;

/** What the flavours have learned of late, so that installed versions may still refuse it. */
const youngForms: Partial<Record<RegexFlavor, RegExp>> = {
  golang: /^\(\?</,
  javascript: /^\(\?[ims-]+:/,
  python: /^\\z$/,
  rust: /^\(\?<|^\\[!%',/:;=@_`]$/,
};

const classNames: ReadonlySet<string> = new Set(
  "alnum alpha blank cntrl digit graph lower print punct space upper xdigit".split(" "),
);

/** Whether people know a flavour by its tools, and not by its engine. */
export function hasTools(flavor: RegexFlavor): boolean {
  return flavor === "posix_ere" || flavor === "posix_bre";
}

/**
 * Whether others who read the flavour's patterns take a token as the flavour's engine does: for POSIX patterns these are grep,
 * sed and awk.
 *
 * The engine takes more than the standard has, and what the standard leaves open each has filled in its own way.
 */
export function isPortable(token: Token): boolean {
  const { flavor } = token.stateData.env;
  if (!hasTools(flavor)) return youngForms[flavor]?.test(token.string) !== true;
  const isExtended = flavor === "posix_ere";
  switch (token.type) {
    case "text":
      // They see one line at a time.
      if (/^[\n\0]$/.test(token.string)) return false;
      if (!token.string.startsWith("\\")) return true;
      if (token.stateData.context.charClassDepth > 0) return isDoubled(token);
      if (token.string === '\\"') return token.stateData.env.delimiter === '"';
      // A needless backslash makes operators and classes of characters that are none.
      return (isExtended ? /^\\[.[\](){}*+?|^$\\]$/ : /^\\[.[\]*^$\\]$/).test(token.string);
    case "text-escape":
      return token.string.startsWith("[") && /^[ -~]$/.test(token.name ?? "");
    case "character-range":
      // Beyond ASCII the order of characters depends on the locale.
      return [token.leftToken, token.rightToken].every(
        (end) => (getLiteralCodePoint(end) ?? Infinity) < 128,
      );
    case "char-class":
      return token.string !== "[" || !looksLikeName(token.children ?? []);
    case "meta":
      if (/^[$^]$/.test(token.string)) return isExtended || isAtEdge(token);
      return token.string === "." || (isExtended && /^\\[<>]$/.test(token.string));
    case "posix-class":
      return !token.negated && classNames.has(token.posixClass);
    case "posix-word-boundary":
    case "unicode-property":
      return false;
    case "quantifier":
      return token.from <= MOST_ROUNDS && (token.to === Infinity || token.to <= MOST_ROUNDS);
    default:
      return true;
  }
}

/** Whether a backslash in brackets is one of a pair: alone it means itself to grep, but not to awk. */
function isDoubled(token: Token): boolean {
  const members = token.parent?.children ?? [];
  const index = members.indexOf(token);
  const isBackslash = (each: Token | undefined) => each?.string === "\\";
  const before = members.slice(0, index).findLastIndex((each) => !isBackslash(each));
  return (index - before) % 2 === 0 || isBackslash(members[index + 1]);
}

/** Whether a class such as "[:a:]" would be taken for the name of one. */
function looksLikeName(members: readonly Token[]): boolean {
  return members.length > 1 && [members[0], members.at(-1)].every((each) => each?.string === ":");
}

function isAtEdge(anchor: Token): boolean {
  const siblings = anchor.parent?.children ?? [];
  return siblings.at(anchor.string === "^" ? 0 : -1) === anchor;
}
