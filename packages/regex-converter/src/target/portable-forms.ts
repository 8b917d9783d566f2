import type { Token } from "@sievelab/regex-parser";

/** The most rounds that grep and sed count. */
const MOST_ROUNDS = 32_767;

const classNames: ReadonlySet<string> = new Set(
  "alnum alpha blank cntrl digit graph lower print punct space upper xdigit".split(" "),
);

/**
 * Whether grep and sed read a token of a basic pattern as the flavour's engine does.
 *
 * The engine takes more than the standard has, and what the standard leaves open each has filled in its own way.
 */
export function isPortable(token: Token): boolean {
  if (token.stateData.env.flavor !== "posix_bre") return true;
  switch (token.type) {
    case "text":
      // They see one line at a time. A backslash makes operators and classes of characters that are none.
      return !/^\\[\w+?|<>`'\n]$|^[\n\0]$/.test(token.string);
    case "text-escape":
      return token.charCode !== undefined && token.charCode !== 10 && token.kind !== "octal";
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

function isAtEdge(anchor: Token): boolean {
  const siblings = anchor.parent?.children ?? [];
  return siblings.at(anchor.string === "^" ? 0 : -1) === anchor;
}
