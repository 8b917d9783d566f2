import type { PatternConversion } from "@sievelab/regex-converter";
import { getMeaning, type ReplacementMeaning } from "@sievelab/regex-converter/replacement-meaning";
import { type ParseResult, parseReplacement } from "@sievelab/regex-parser";
import type { GroupReference, ProgramInput, ReplacementSyntax } from "../code-language.ts";
import { isPosix } from "./flags.ts";

interface ReplacementPart {
  /** None for what only its own flavour has. */
  meaning: ReplacementMeaning | undefined;
  isByName: boolean;
}

/** The replacement as the language writes it; null when the language cannot say it. */
export function translateReplacement(
  { substString, conversion }: Pick<ProgramInput, "substString" | "conversion">,
  syntax: ReplacementSyntax,
): string | null {
  const { source, sourceParse } = conversion;
  if (syntax.readsAsTyped?.(source.flavor, substString)) return substString;
  const parts = readParts(substString, sourceParse, isPosix(source));
  const written = parts.map(({ meaning, isByName }, index) => {
    switch (meaning?.type) {
      case "literal":
        return syntax.writeText(meaning.text);
      case "insertion":
        return (!meaning.isCut && syntax.insertions[meaning.kind ?? ""]) || null;
      case "reference": {
        const group = findGroup(meaning.group, conversion);
        const next = parts[index + 1]?.meaning;
        const nextText = next?.type === "literal" ? next.text : "";
        return group && syntax.writeReference({ ...group, isByName }, nextText);
      }
      default:
        return null;
    }
  });
  return written.includes(null) ? null : written.join("");
}

/** What the editor's engine inserts, with each stretch of text as one part. */
function readParts(
  substString: string,
  pattern: ParseResult,
  forgetsFirstChange: boolean,
): ReplacementPart[] {
  const { tokens } = parseReplacement(substString, pattern);
  const parts: ReplacementPart[] = [];
  for (const token of tokens) {
    if (token.parent || token.ignoreToken) continue;
    const meaning = getMeaning(token, pattern);
    const last = parts.at(-1);
    if (meaning?.type === "literal" && last?.meaning?.type === "literal") {
      last.meaning = { type: "literal", text: last.meaning.text + meaning.text };
    } else if (isCaseChange(meaning, /^(upper|lower)/) && isCaseChange(last?.meaning, /^oneshot/)) {
      // Some forget the change of one character before a lasting one, but none forgets it behind.
      parts.splice(-1, forgetsFirstChange ? 1 : 0, { meaning, isByName: false });
    } else {
      parts.push({ meaning, isByName: token.kind === "named" });
    }
  }
  return parts;
}

function isCaseChange(meaning: ReplacementMeaning | undefined, kind: RegExp): boolean {
  return meaning?.type === "insertion" && kind.test(meaning.kind ?? "");
}

/** The group that became of one of the source's. */
function findGroup(
  number: number,
  { sourceParse, targetParse, captures }: PatternConversion,
): Omit<GroupReference, "isByName"> | null {
  const opener = sourceParse.state.tables.firstTokenBySubpattern.get(number);
  const group = opener && captures.get(opener);
  return group
    ? { ...group, isAmongNames: targetParse.state.tables.subpatternNames.length > 0 }
    : null;
}
