import type { RegexFlavor } from "@sievelab/regex-parser";
import type { UnitTest } from "@sievelab/schemas";

/** The pattern as the workspace holds it. */
export interface PatternSource {
  regex: string;
  flags: string;
  delimiter: string;
  flavor: RegexFlavor;
}

/** What a program is made of that runs the pattern over texts. */
export interface ProgramInput extends PatternSource {
  substString: string;
  /** The program replaces in the texts; else it lists the matches. */
  isSubstituting: boolean;
  isGlobal: boolean;
  testStrings: readonly { name: string; value: string }[];
  /** Each name once. */
  namedGroups: readonly string[];
}

export interface TestFileInput extends PatternSource {
  tests: readonly UnitTest[];
}

/** Writes the source text of one kind in one language. */
export interface CodeGenerator<Input> {
  filename: string;
  generate: (input: Input) => string;
  /** Why this target cannot express the input, translated; null when it can. */
  getUnavailableReason?: (input: Input) => string | null;
}

/** A language or tool that the pattern can be taken to. */
export interface CodeLanguage {
  /** The page that explains its regular expressions. */
  reference: string;
  /** The name of its grammar in the syntax highlighter. */
  syntax: string;
  program: CodeGenerator<ProgramInput>;
  /** Null for tools without tests. */
  testFile: (CodeGenerator<TestFileInput> & { framework?: { name: string; url: string } }) | null;
}
