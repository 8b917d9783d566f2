import type { StateView, Token } from "@sievelab/regex-parser";
import { getLiteralCodePoint } from "../sets/token-sets.ts";

/** The most rounds that grep and sed count. */
const MOST_ROUNDS = 32_767;

const classNames: ReadonlySet<string> = new Set(
  "alnum alpha blank cntrl digit graph lower print punct space upper xdigit".split(" "),
);

/** Whether people know a flavour by its tools, and not by its engine. */
export function hasTools({ env }: StateView): boolean {
  return env.flavor === "posix_bre";
}

/**
 * Whether grep and sed read a token of a basic pattern as the flavour's engine does.
 *
 * The engine takes more than the standard has, and what the standard leaves open each has filled in its own way.
 */
export function isPortable(token: Token): boolean {
  if (!hasTools(token.stateData)) return true;
  switch (token.type) {
    case "text":
      // They see one line at a time. A backslash makes operators and classes of characters that are none.
      if (/^\\[\w+?|<>`'\n]$|^[\n\0]$/.test(token.string)) return false;
      // In brackets it stands for itself, but sed looks for escapes there too.
      return token.string !== "\\" || !/^\w/.test(getNext(token)?.string ?? "");
    case "text-escape":
      return token.kind !== "octal" && /^[ -~]$/.test(token.name ?? "");
    case "character-range":
      // Beyond ASCII the order of characters depends on the locale.
      return [token.leftToken, token.rightToken].every(
        (end) => (getLiteralCodePoint(end) ?? Infinity) < 128,
      );
    case "char-class":
      return getNext(token)?.string !== ":" || token.kind !== "left-bracket";
    case "meta":
      // In brackets a backslash stands for itself; an anchor does in the middle of a pattern.
      return token.kind === "anchor" ? isAtEdge(token) : token.string === ".";
    case "posix-class":
      return !token.negated && classNames.has(token.posixClass);
    case "posix-word-boundary":
      return false;
    case "quantifier":
      return token.from <= MOST_ROUNDS && (token.to === Infinity || token.to <= MOST_ROUNDS);
    default:
      return true;
  }
}

/** What stands behind a token in its class, or first in the class that it opens. */
function getNext(token: Token): Token | undefined {
  if (token.type === "char-class") return token.children?.[0];
  const siblings = token.parent?.children ?? [];
  return siblings[siblings.indexOf(token) + 1];
}

function isAtEdge(anchor: Token): boolean {
  const siblings = anchor.parent?.children ?? [];
  return siblings.at(anchor.string === "^" ? 0 : -1) === anchor;
}
