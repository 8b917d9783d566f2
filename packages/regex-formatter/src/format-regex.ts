import { getFlavorFlags, type ParserOptions, parseRegex, type Token } from "@sievelab/regex-parser";
import { concat, hardLine, layOutAlternatives, layOutItems, text } from "./layout-document.ts";
import { isExtended, isSignificant, layOutSequence, splitAlternatives } from "./pattern-layout.ts";
import { hasSameMeaning } from "./pattern-meaning.ts";
import { type FormatDocument, type PrintOptions, printDocument } from "./print-document.ts";

export type FormatRegexOptions = Pick<PrintOptions, "maxLineWidth" | "indentationWidth">;

export type FormatRegexResult =
  | { status: "success"; formattedRegex: string }
  /** "requires-free-spacing": the flavour could format with the flag x. */
  | { status: "no-change" | "pattern-error" | "requires-free-spacing" | "not-formattable" }
  /** Laid out, the pattern would be read as another one. */
  | { status: "changes-meaning" };

/**
 * Lays a pattern out over lines, without changing what it matches: only where free spacing is in force are
 * spaces and line breaks free.
 */
export function formatRegex(
  regex: string,
  parserOptions: ParserOptions,
  options: FormatRegexOptions,
): FormatRegexResult {
  const parse = parseRegex(regex, parserOptions);
  const { tokens, patternError } = parse;
  if (patternError) return { status: "pattern-error" };
  const regions = findFreeRegions(tokens);
  if (regions.length === 0) {
    const hasFreeSpacing = getFlavorFlags(parserOptions.flavor).getAvailable().has("x");
    return { status: hasFreeSpacing ? "requires-free-spacing" : "not-formattable" };
  }
  let formattedRegex = "";
  let end = 0;
  for (const region of regions) {
    const start = region[0]!.position.start;
    formattedRegex += regex.slice(end, start);
    const startColumn = formattedRegex.length - (formattedRegex.lastIndexOf("\n") + 1);
    formattedRegex += formatRegion(region, regex, { ...options, startColumn });
    end = getEnd(region);
  }
  formattedRegex += regex.slice(end);
  if (formattedRegex === regex) return { status: "no-change" };
  return hasSameMeaning(parse, parseRegex(formattedRegex, parserOptions))
    ? { status: "success", formattedRegex }
    : { status: "changes-meaning" };
}

function getEnd(region: readonly Token[]): number {
  return region.at(-1)!.position.end;
}

/** The stretches of tokens that may be laid out, each with whole groups only. */
function findFreeRegions(tokens: readonly Token[]): Token[][] {
  const regions: Token[][] = [];
  let region: Token[] | null = null;
  let openGroups: Token[] = [];
  for (const token of tokens) {
    if (!region) {
      if (!isExtended(token)) continue;
      region = [];
      regions.push(region);
    }
    let closesGroup = false;
    if (token.type === "group") {
      if (!token.isClosing) openGroups.push(token);
      else if (openGroups.at(-1) === token.openGroup) closesGroup = openGroups.pop() !== undefined;
    }
    if (isExtended(token) || openGroups.length > 0) {
      region.push(token);
      continue;
    }
    // The switch that ends free spacing was itself still written freely.
    if (token.type === "inline-modifier" || closesGroup) region.push(token);
    region = null;
    openGroups = [];
  }
  return regions;
}

function formatRegion(region: readonly Token[], source: string, options: PrintOptions): string {
  const sourceText = source.slice(region[0]!.position.start, getEnd(region));
  const [first = [], ...others] = splitAlternatives(region);
  // Settings for the whole pattern stand on a line of their own.
  const prefixLength = first.findIndex(
    (token) => !(token.type === "inline-modifier" || (token.type === "verb" && token.isStartVerb)),
  );
  const prefix = first.slice(0, prefixLength < 0 ? first.length : prefixLength);
  const alternatives = [first.slice(prefix.length), ...others].map((tokens) =>
    layOutSequence(tokens, source),
  );
  const body: FormatDocument =
    alternatives.length === 1
      ? layOutItems(alternatives[0]!)
      : { kind: "group", forceBreak: true, child: layOutAlternatives(alternatives, false) };
  if (holdsLineBreak(body)) return sourceText;
  const isEmpty = alternatives.length === 1 && alternatives[0]!.length === 0;
  const last = region.findLast(isSignificant);
  const endsInComment = last?.type === "comment" && last.kind === "line";
  const document = concat(
    ...(prefix.length > 0 ? [text(prefix.map(({ string }) => string).join(""))] : []),
    ...(prefix.length > 0 && !isEmpty ? [hardLine] : []),
    body,
    // What follows would else belong to the comment.
    ...(endsInComment && getEnd(region) < source.length ? [hardLine] : []),
  );
  const printed = printDocument(document, options);
  const isLoneGroup =
    prefix.length === 0 &&
    alternatives.length === 1 &&
    alternatives[0]!.length === 1 &&
    alternatives[0]![0]!.kind === "group";
  if (options.startColumn === 0 || !isLoneGroup || !printed.includes("\n")) return printed;
  // Broken in the middle of a line, its end would stand far from its start.
  const onOneLine = printDocument(document, { ...options, maxLineWidth: Infinity });
  return onOneLine.includes("\n") ? sourceText : onOneLine;
}

/** What is copied with a line break inside has no column to go on from. */
function holdsLineBreak(document: FormatDocument): boolean {
  switch (document.kind) {
    case "text":
      return document.text.includes("\n");
    case "concat":
      return document.children.some(holdsLineBreak);
    case "group":
    case "indent":
      return holdsLineBreak(document.child);
    case "if-break":
      return holdsLineBreak(document.breakContents);
    default:
      return false;
  }
}
