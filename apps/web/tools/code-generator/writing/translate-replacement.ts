import { getMeaning, type ReplacementMeaning } from "@sievelab/regex-converter/replacement-meaning";
import { type ParseResult, parseReplacement } from "@sievelab/regex-parser";
import type { GroupReference, ProgramInput, ReplacementSyntax } from "../code-language.ts";
import { isPosix } from "./flags.ts";
import { parsePattern } from "./parse-pattern.ts";

interface ReplacementPart {
  /** None for what only its own flavour has. */
  meaning: ReplacementMeaning | undefined;
  isByName: boolean;
}

/** The replacement as the language writes it; null when the language cannot say it. */
export function translateReplacement(
  input: ProgramInput,
  syntax: ReplacementSyntax,
): string | null {
  if (syntax.readsAsTyped?.(input)) return input.substString;
  const pattern = parsePattern(input);
  const target = parsePattern(input, isPosix(input) ? input.flavor : syntax.flavor);
  const parts = readParts(input, pattern);
  const written = parts.map(({ meaning, isByName }, index) => {
    switch (meaning?.type) {
      case "literal":
        return syntax.writeText(meaning.text);
      case "insertion":
        return (!meaning.isCut && syntax.insertions[meaning.kind ?? ""]) || null;
      case "reference": {
        const group = findGroup(meaning.group, pattern, target);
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
function readParts(input: ProgramInput, pattern: ParseResult): ReplacementPart[] {
  const { tokens } = parseReplacement(input.substString, pattern);
  const parts: ReplacementPart[] = [];
  for (const token of tokens) {
    if (token.parent || token.ignoreToken) continue;
    const meaning = getMeaning(token, pattern);
    const last = parts.at(-1);
    if (meaning?.type === "literal" && last?.meaning?.type === "literal") {
      last.meaning = { type: "literal", text: last.meaning.text + meaning.text };
    } else if (isCaseChange(meaning, /^(upper|lower)/) && isCaseChange(last?.meaning, /^oneshot/)) {
      // Some forget the change of one character before a lasting one, but none forgets it behind.
      parts.splice(-1, isPosix(input) ? 1 : 0, { meaning, isByName: false });
    } else {
      parts.push({ meaning, isByName: token.kind === "named" });
    }
  }
  return parts;
}

function isCaseChange(meaning: ReplacementMeaning | undefined, kind: RegExp): boolean {
  return meaning?.type === "insertion" && kind.test(meaning.kind ?? "");
}

/** The group that the same parenthesis opens where the pattern is read by another flavour. */
function findGroup(
  number: number,
  from: ParseResult,
  to: ParseResult,
): Omit<GroupReference, "isByName"> | null {
  const opener = from.state.tables.firstTokenBySubpattern.get(number);
  const { allGroups, subpatternByNumber, subpatternNames } = to.state.tables;
  const group = allGroups.find(
    ({ position, string }) => position.start === opener?.position.start && string === opener.string,
  );
  if (group?.groupNumber === undefined) return null;
  const name = subpatternByNumber[group.groupNumber];
  return {
    number: group.groupNumber,
    name: typeof name === "string" ? name : undefined,
    isAmongNames: subpatternNames.length > 0,
  };
}
