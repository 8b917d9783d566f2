import type {
  ConversionIssue,
  ConversionMessage,
  PatternConversion,
} from "@sievelab/regex-converter";
import { getMemberSet } from "@sievelab/regex-converter/character-sets";
import { findChoices } from "@sievelab/regex-converter/choices";
import { isCapturingGroupOpener, type Token } from "@sievelab/regex-parser";
import { deferMessage } from "@sievelab/translations";
import { isPosix, leaveAscii } from "./flags.ts";
import { listCuts, matchesBetweenBytes } from "./needs-characters.ts";
import { areWide } from "./wide-classes.ts";

/** What to know of a pattern that does not quite mean in a language what it means in the editor. */
export interface PatternNotice {
  /** The language cannot say it at all. */
  isFailure: boolean;
  /** Each once. */
  reasons: readonly ConversionMessage[];
}

type Codes = Partial<Record<ConversionIssue["code"], RegExp>>;

/** Characters beyond ASCII, and the line breaks that not all engines know. */
const rare = /[^\t\n -~]/;
/** What some engines take for the end of a line, beside the line feed. */
const lineEnds = /[\r\v\f\x85\u2028\u2029]/;
/** Blanks that are none to some engines. */
const rareBlanks = /(?![\t\n ])[\s\p{Cc}\u180e]/u;
/** What not all engines count among the letters that they know of all scripts. */
const rareLetters = /(?!_)[\p{M}\p{Nl}\p{No}\p{Pc}\u200c\u200d]/u;
const nothing = /(?!)/;

/** The texts that show a difference, where not all do. Nearly every pattern has one of these. */
const shownBy: Codes = {
  "anchor-approximation": /\n/,
  "anchor-final-newline-semantics": /\n$/,
  "anchor-newline-semantics": lineEnds,
  "dot-newline-semantics": lineEnds,
  "restricted-caseless-semantics": rare,
  "unicode-shorthand-semantics": rare,
  "whitespace-shorthand-semantics": rareBlanks,
  "word-boundary-semantics": rare,
  // Where these matter, another reason names the construct.
  "case-folding-semantics": nothing,
  "unmatched-backreference-semantics": nothing,
  // A dot in place of [^\r\n].
  "tool-line-semantics": /\r/,
};

/** A command tells neither the names nor the numbers of groups. */
const shownByTools: Codes = {
  ...shownBy,
  "capture-name-semantics": nothing,
  "capture-numbering-semantics": nothing,
};

/** Says what a language reads otherwise, as far as the texts show it. */
export function describePattern(
  conversion: PatternConversion,
  texts: readonly string[],
  codes = shownBy,
): PatternNotice | undefined {
  const { status, issues, warnings, source, sourceParse } = conversion;
  const getMessage = ({ message }: ConversionIssue) => message;
  if (status === "incompatible") return toNotice(issues.map(getMessage), true);
  const isWide = texts.some((text) => rare.test(text));
  const cases = (isWide ? listForeignCases(conversion) : []).map(doubt);
  if (status !== "best-effort") return toNotice(cases, false);
  const isSimilar = areWide(sourceParse) && areWide(conversion.targetParse);
  const isShown = ({ code, message, position }: ConversionIssue) => {
    if (code === "posix-disambiguation-semantics") {
      return findChoices(sourceParse.tokens).matters.length > 0;
    }
    const token = message.values[0]?.token;
    const isCharacter =
      code === "semantic-mismatch" && token?.string !== "&" && getMemberSet(token) !== undefined;
    // What counts as punctuation differs within ASCII, too.
    const isPunctuation =
      position && /punct/i.test(source.regex.slice(position.start, position.end));
    const isLetter = /^(?:unicode-shorthand|word-boundary)-semantics$/.test(code);
    const shown =
      isSimilar && isLetter && !isPunctuation
        ? rareLetters
        : isCharacter
          ? rare
          : !isPunctuation && codes[code];
    return !shown || texts.some((text) => shown.test(text));
  };
  return toNotice([...[...issues, ...warnings.filter(isShown)].map(getMessage), ...cases], false);
}

/** Letters beyond ASCII whose case the editor minds without flag u, and no language that reads the same syntax. */
function listForeignCases({ sourceParse, target }: PatternConversion): Token[] {
  return target.flavor === "pcre2"
    ? listCases(sourceParse.tokens).filter((letter) => !foldsAllCases(letter))
    : [];
}

/** Letters beyond ASCII that have another case, where case is ignored. */
function listCases(tokens: readonly Token[]): Token[] {
  return tokens.filter(({ type, string, stateData }) => {
    const hasCase = /[^\0-\x7f]/.test(string) && string.toLowerCase() !== string.toUpperCase();
    return type === "text" && hasCase && stateData.flags.current.includes("i");
  });
}

/** Whether the editor's engine ignores the case of letters beyond ASCII, too. */
function foldsAllCases({ stateData: { env, flags } }: Token): boolean {
  return !/^(?:pcre2?|java)$/.test(env.flavor) || flags.current.includes("u");
}

/** The same for a command, which also misses what goes beyond a line of the texts. */
export function describeToolPattern(
  conversion: PatternConversion,
  tool: string,
  texts: readonly string[],
): PatternNotice | undefined {
  const lines = texts.flatMap((text) => text.split("\n"));
  const isCut = lines.length > texts.length;
  const notice = describePattern(conversion, lines, shownByTools);
  const { tokens } = conversion.sourceParse;
  const reasons = [
    ...(notice?.reasons ?? []),
    ...(isCut ? tokens.filter(isTextAnchor) : []).map(doubt),
  ];
  if (isCut && matchesLineBreak(tokens)) {
    reasons.push(
      deferMessage(
        "{1} reads one line at a time and finds nothing that goes beyond a line.",
        quoteCode(tool),
      ),
    );
  }
  return toNotice(reasons, notice?.isFailure ?? false);
}

/** The same for Boost, which knows more ends of lines, and whose groups in POSIX patterns are not those of grep and sed. */
export function describeBoostPattern(
  conversion: PatternConversion,
  texts: readonly string[],
): PatternNotice | undefined {
  const { source, sourceParse } = conversion;
  const knowsLineEnds = source.flavor === "java" || !texts.some((text) => lineEnds.test(text));
  const isWide = leaveAscii(texts);
  const hasLastBreak = texts.some((text) => text.endsWith("\n"));
  const parts = isPosix(source)
    ? listSharedParts(sourceParse.tokens)
    : sourceParse.tokens.filter(
        (token) =>
          (!knowsLineEnds && mindsLines(token)) ||
          (isWide && token.kind === "grapheme") ||
          (hasLastBreak && looksBeforeLastBreak(token)),
      );
  return addDoubts(conversion, parts, describePattern(conversion, texts));
}

/** The same for std::regex, which reads bytes and can take letters beyond ASCII apart. */
export function describeBytePattern(
  conversion: PatternConversion,
  texts: readonly string[],
): PatternNotice | undefined {
  const { source, sourceParse } = conversion;
  const { tokens } = sourceParse;
  const isNamed = ({ type }: Token) => type === "posix-class" && isPosix(source);
  const wide = [
    ...listCuts(tokens),
    ...listCases(tokens).filter(foldsAllCases),
    ...tokens.filter((token) => isNamed(token) || token.string === "\\B"),
  ];
  // Its POSIX patterns have no lines.
  const hasLines =
    isPosix(source) && source.flags.includes("m") && texts.some((text) => text.includes("\n"));
  const parts = [
    ...(leaveAscii(texts) ? wide : []),
    ...(hasLines ? tokens.filter(mindsLines) : []),
  ];
  const notice = addDoubts(conversion, parts, describePattern(conversion, texts));
  const isCut = !notice && leaveAscii(texts) && matchesBetweenBytes(tokens);
  return isCut ? toNotice([doubt({ string: source.regex })], false) : notice;
}

/** Says of parts of the pattern, too, that they can match differently. */
function addDoubts(
  { source }: PatternConversion,
  parts: readonly Token[],
  notice: PatternNotice | undefined,
): PatternNotice | undefined {
  const reasons = parts.map((token) => {
    const closing =
      (token.type === "char-class" && token.closeClass) ||
      (token.type === "group" && token.closeGroup) ||
      token;
    return doubt({ string: source.regex.slice(token.position.start, closing.position.end) });
  });
  return toNotice([...(notice?.reasons ?? []), ...reasons], notice?.isFailure ?? false);
}

/** Whether an anchor finds the end of the text also before a line break there, as "$" does in most flavours. */
function looksBeforeLastBreak({ string, type, kind, stateData: { env, flags } }: Token): boolean {
  const isEnd = type === "meta" && kind === "anchor" && string === "$";
  return isEnd && !flags.current.includes("m") && !/^(?:javascript|golang|rust)$/.test(env.flavor);
}

/** Whether a token stops at the end of a line, or looks for one. */
function mindsLines(token: Token): boolean {
  if (token.type !== "meta") return false;
  return token.string === "."
    ? !token.stateData.flags.current.includes("s")
    : token.kind === "anchor" && /^line/.test(token.anchorKind ?? "");
}

/** Adds that the groups have other numbers, which a program shows that lists them. */
export function addNumbering(
  { captures, source }: PatternConversion,
  notice: PatternNotice | undefined,
): PatternNotice | undefined {
  const isOther = [...captures].some(
    ([opener, { number }]) => "groupNumber" in opener && opener.groupNumber !== number,
  );
  if (source.flavor !== "dotnet" || !isOther) return notice;
  const reason: ConversionMessage = deferMessage(
    ".NET counts groups with names last. Here they are counted with the others, so the numbers differ.",
  );
  return toNotice([...(notice?.reasons ?? []), reason], notice?.isFailure ?? false);
}

function doubt({ string }: Pick<Token, "string">): ConversionMessage {
  return deferMessage(
    "The converted form of {1} can match differently. Compare the results before using it.",
    quoteCode(string),
  );
}

function quoteCode(content: string) {
  return { type: "syntax" as const, content, kind: "code" as const };
}

function isBesideGroup(token: Token, tokens: readonly Token[]): boolean {
  const end = token.type === "group" ? token.closeGroup?.position.end : undefined;
  return tokens.some((next) => next.position.start === end && isCapturingGroupOpener(next));
}

/** What Boost leaves to the groups behind it, as the blanks in "= *(.*)$", or takes from them, as (a|ab) does. */
function listSharedParts(tokens: readonly Token[]): Token[] {
  const { isOpen, matters } = findChoices(tokens);
  const lastGroup = tokens.findLast((token) => isCapturingGroupOpener(token));
  return tokens.filter(
    (token) =>
      token.position.end <= (lastGroup?.position.start ?? 0) &&
      (token.type === "quantifier"
        ? !isCaptured(token) && isOpen(token.position)
        : matters.includes(token) && isBesideGroup(token, tokens)),
  );
}

function isCaptured(part: Token): boolean {
  for (let token = part.parent?.parent; token; token = token.parent?.parent) {
    if (isCapturingGroupOpener(token)) return true;
  }
  return false;
}

/** Whether an anchor stands for an end of the text, and to a command for those of each line. */
function isTextAnchor(token: Token): boolean {
  return token.type === "meta" && token.kind === "anchor" && !/^line/.test(token.anchorKind ?? "");
}

function matchesLineBreak(tokens: readonly Token[]): boolean {
  return tokens.some((token) => {
    if (token.string === "\\R") return true;
    const set = token.stateData.context.charClassDepth === 0 ? getMemberSet(token) : undefined;
    return set?.ranges.some(([first, last]) => first <= 10 && last >= 10) !== set?.negated;
  });
}

function toNotice(
  messages: readonly ConversionMessage[],
  isFailure: boolean,
): PatternNotice | undefined {
  const reasons = new Map(
    messages.map((message) => [
      [message.template, ...message.values.map(({ content }) => content)].join("\0"),
      message,
    ]),
  );
  return reasons.size > 0 ? { isFailure, reasons: [...reasons.values()] } : undefined;
}
