import type { ParseResult, Token } from "@sievelab/regex-parser";
import type { CaptureMapping } from "../records.ts";
import { getLiteralCodePoint } from "../sets/token-sets.ts";

/** What a part of a replacement inserts. */
export type ReplacementMeaning =
  | { type: "literal"; text: string }
  /** What a group has captured; by the group's number in its pattern. */
  | { type: "reference"; group: number }
  /** A text that the match provides, or a change of case. */
  | { type: "insertion"; kind: Token["kind"]; isCut: boolean };

/** None for what is faulty, and for what only one flavour has. */
export function getMeaning(token: Token, pattern: ParseResult): ReplacementMeaning | undefined {
  const { flavor } = pattern.state.env;
  // .NET's own reader of escapes leaves out these, which its patterns have.
  if (token.error || (flavor === "dotnet" && /^\\(?:e|x\{.*)$/.test(token.string)))
    return undefined;
  switch (token.type) {
    case "text": {
      // Python keeps a backslash before anything that needs none.
      if (flavor === "python" && /^\\[^\\]$/.test(token.string)) {
        return { type: "literal", text: token.string };
      }
      if (token.content !== undefined) return { type: "literal", text: token.content };
      const codePoint = token.codePoint ?? token.charCode;
      return codePoint === undefined
        ? undefined
        : { type: "literal", text: String.fromCodePoint(codePoint) };
    }
    case "text-escape": {
      const codePoint = getLiteralCodePoint(token);
      return codePoint === undefined
        ? undefined
        : { type: "literal", text: String.fromCodePoint(codePoint) };
    }
    case "backreference": {
      const group = findGroup(token.reference, pattern);
      return group === undefined ? undefined : { type: "reference", group };
    }
    case "text-insertion": {
      // It comes with the library's next version.
      if (flavor === "pcre2" && token.kind === "last-group") return undefined;
      const isPosix = flavor === "posix_ere" || flavor === "posix_bre";
      // What precedes a match starts behind the match before it there.
      const isCut = token.kind === "precedes-match" && pattern.state.flags.initial.includes("g");
      return { type: "insertion", kind: token.kind, isCut: isPosix && isCut };
    }
    case "case-modifier":
      return { type: "insertion", kind: token.kind, isCut: false };
    default:
      return undefined;
  }
}

function findGroup(
  reference: number | string | undefined,
  { state: { tables } }: ParseResult,
): number | undefined {
  if (reference === undefined) return undefined;
  return tables.firstTokenBySubpattern.get(reference)?.groupNumber;
}

/** The same meaning for the target's pattern, where a group may have another number; none where the group is gone. */
export function carryOver(
  meaning: ReplacementMeaning | undefined,
  pattern: ParseResult,
  captures: ReadonlyMap<Token, CaptureMapping>,
): ReplacementMeaning | undefined {
  if (meaning?.type !== "reference") return meaning;
  const opener = pattern.state.tables.firstTokenBySubpattern.get(meaning.group);
  const mapping = opener && captures.get(opener);
  return mapping && { type: "reference", group: mapping.number };
}
