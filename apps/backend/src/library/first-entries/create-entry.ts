import { EMPTY_TEXTS, toSavedTexts, type WorkspaceContent } from "@sievelab/schemas";

type RegexContent = Exclude<WorkspaceContent, { editorMode: "text-pipeline" }>;

/** An entry with which a library begins. */
export interface FirstEntry {
  title: string;
  /** Markdown: what it is good for, and what it does not cover. */
  description: string;
  workspace: WorkspaceContent;
}

/**
 * A text with the first match that the pattern finds in it, null for none. A reason tells what the
 * text is there for.
 */
type Check = readonly [text: string, match: string | null, reason?: string];

interface PatternEntry {
  title: string;
  description: string;
  flavor: RegexContent["flavor"];
  flags: string;
  regex: string;
  /** What the editor shows the pattern at work on. */
  text: string;
  /** Stand among the unit tests, also those that show where the pattern ends. */
  checks: readonly Check[];
  editorMode?: RegexContent["editorMode"];
  substitution?: string;
  extraction?: string;
}

/** How each language writes its patterns. */
const delimiters: Record<RegexContent["flavor"], string> = {
  pcre: "/",
  pcre2: "/",
  javascript: "/",
  python: '"',
  golang: "`",
  java: '"',
  dotnet: '"',
  rust: '"',
  posix_ere: '"',
  posix_bre: '"',
};

function toUnitTest([testString, match, reason]: Check) {
  const common = { description: reason ?? null, testString, compareString: match ?? "" };
  return match === null
    ? ({ ...common, target: "regex", criteria: "DOES_NOT_MATCH" } as const)
    : ({ ...common, target: "full-match", criteria: "EQUALS" } as const);
}

export function createPatternEntry({
  title,
  description,
  text,
  checks,
  editorMode = "match",
  substitution = "",
  extraction = "",
  ...pattern
}: PatternEntry): FirstEntry {
  return {
    title,
    description,
    workspace: {
      editorMode,
      ...toSavedTexts({
        ...EMPTY_TEXTS,
        ...pattern,
        delimiter: delimiters[pattern.flavor],
        substString: substitution,
        extractionString: extraction,
      }),
      testStrings: [{ name: null, value: text, disabled: false }],
      unitTests: checks.map(toUnitTest),
    },
  };
}
