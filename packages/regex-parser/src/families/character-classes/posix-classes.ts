import { posixClassNames } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { RegexScanner } from "../../frame/scanner.ts";
import type { StateView } from "../../frame/state.ts";
import {
  getSlot,
  insideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
  templateOptional,
  templateSlot,
} from "../../frame/templates.ts";
import { makeTokenResult, type PosixClassToken, type TokenResult } from "../../frame/tokens.ts";

const opening = "[:";
const closing = ":]";

/** Whether a named class holds characters beyond ASCII where the state stands. */
function posixClassMatchesUnicode(state: StateView, name: string): boolean {
  const { flavor } = state.env;
  if (!state.unicode.matchingEnabled || flavor === "rust") return false;
  if (flavor !== "pcre2") return true;
  const flags = state.flags.current;
  const isDigitClass = name === "digit" || name === "xdigit";
  return !flags.includes("aP") && !(flags.includes("aT") && isDigitClass);
}

/** A flavour's own names for the classes. */
interface PosixClassOptions {
  /** Gives the name to check and to store. */
  normalizeName?: (name: string) => string;
  isKnownName?: (name: string) => boolean;
}

/** Builds the token of a named class such as "[:alpha:]". */
export function createPosixClassToken(
  context: TokenContext,
  {
    normalizeName = (name) => name,
    isKnownName = (name) => posixClassNames.has(name),
  }: PosixClassOptions = {},
): TokenResult<PosixClassToken> {
  const negated = context.string.startsWith(`${opening}^`);
  const posixClass = normalizeName(getSlot(context, "class") ?? "");
  let error: ParserErrorCode | undefined;
  if (!context.isComplete) {
    error = ParserErrorCode.POSIX_CHAR_CLASS_ELEMENT_CLOSING_DELIMITER_MISSING;
  } else if (context.syntaxResult === "error") {
    error = ParserErrorCode.POSIX_CLASS_OUTSIDE_CHAR_CLASS;
  } else if (posixClass === "<" || posixClass === ">") {
    error = ParserErrorCode.POSIX_WORD_BOUNDARY_CONTENT_INVALID;
  } else if (!isKnownName(posixClass)) {
    error = ParserErrorCode.POSIX_CLASS_UNKNOWN;
  }
  return makeTokenResult("posix-class", context, {
    posixClass,
    error,
    matchesUnicode: posixClassMatchesUnicode(context.state, posixClass),
    negated,
    matchLength: 1,
  });
}

/** How far a search for ":]" got. */
interface NameScan {
  start: number;
  end: number;
  /** The last "]" or line feed in what was searched, or -1. */
  lastBreak: number;
}

/** Reads named classes such as "[:alpha:]". */
export function posixClassTokenizer({
  outsideCharClassBehavior,
  newlineScanBehavior,
  rawCloseBracketScanBehavior,
  nameValidationBehavior,
  tokenFn = createPosixClassToken,
}: {
  /** "scan" reads, and reports, a named class that stands outside brackets. */
  outsideCharClassBehavior?: "scan" | "ignore";
  /** Whether the name may hold a line feed; it ends the search when absent. */
  newlineScanBehavior?: "continue";
  /** Whether the name may hold a "]"; it ends the search when absent. */
  rawCloseBracketScanBehavior?: "continue";
  /** Leaves a class with an unknown name to the other entries. */
  nameValidationBehavior?: "require-known-class";
  tokenFn?: TokenFunction;
}): TokenizerDefinition {
  const syntax: SyntaxTemplate = {
    type: "posix-class",
    template: [
      templateLiteral(opening),
      templateOptional(templateLiteral("^")),
      templateSlot("class", undefined, { source: { type: "table", values: posixClassNames } }),
      templateLiteral(closing),
    ],
    preflight: (state) => (insideCharClass(state) ? "accept" : "error"),
  };
  const mayHold = (character: string) =>
    (character !== "\n" || newlineScanBehavior === "continue") &&
    (character !== "]" || rawCloseBracketScanBehavior === "continue");
  const scans = new WeakMap<RegexScanner, NameScan>();

  /** Searches for ":]". A search from inside an earlier one ends where that one did, so no text is read twice. */
  function scanName(scanner: RegexScanner): NameScan {
    const start = scanner.position;
    const earlier = scans.get(scanner);
    if (earlier && start >= earlier.start && start <= earlier.end - closing.length) return earlier;
    const text = scanner.eatUntil(closing, { allowEscapedTerminator: true, pred: mayHold });
    const lastBreak = Math.max(text.lastIndexOf("]"), text.lastIndexOf("\n"));
    const scan = {
      start,
      end: scanner.position,
      lastBreak: lastBreak === -1 ? -1 : start + lastBreak,
    };
    scans.set(scanner, scan);
    return scan;
  }

  return {
    syntax: [syntax],
    ...(outsideCharClassBehavior !== "scan" && { preflight: insideCharClass }),
    tokenizer(scanner) {
      if (!scanner.matchString(opening)) return undefined;
      scanner.eatChar("^");
      const start = scanner.position;
      const { end, lastBreak } = scanName(scanner);
      const isComplete =
        end - start >= closing.length && scanner.string.startsWith(closing, end - closing.length);
      const isOpenToTheEnd = end >= scanner.stringLength && lastBreak < start;
      if (!isComplete && !isOpenToTheEnd) return undefined;
      if (isComplete && nameValidationBehavior === "require-known-class") {
        if (!posixClassNames.has(scanner.string.slice(start, end - closing.length))) {
          return undefined;
        }
      }
      scanner.reset(end);
      const name = { name: "class", start, end: isComplete ? end - closing.length : end };
      return { syntax, slots: [name], isComplete, createToken: tokenFn };
    },
  };
}
