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

/** A group that a replacement refers to, as the language reads the pattern. */
export interface GroupReference {
  number: number;
  /** The group's name; the reference need not use it. */
  name: string | undefined;
  isByName: boolean;
  /** Some group of the pattern has a name. */
  isAmongNames: boolean;
}

/** How a language writes what a replacement inserts. */
export interface ReplacementSyntax {
  /** The flavour whose groups have the numbers that they have in the language. */
  flavor: RegexFlavor;
  /** Whether the language reads the editor's own text as the editor does. */
  readsAsTyped?: (input: ProgramInput) => boolean;
  /** Null for a text that the language has no way to insert, as in all of these. */
  writeText: (text: string) => string | null;
  /** `next` is the text behind the reference, into which it must not run. */
  writeReference: (reference: GroupReference, next: string) => string | null;
  /** By kind: what a match provides beside its groups, and changes of case. */
  insertions: Readonly<Record<string, string>>;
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
  /** It gets patterns without free spacing. */
  lacksFreeSpacing?: true;
  program: CodeGenerator<ProgramInput>;
  /** For programs that take the replacement already translated. */
  replacement?: ReplacementSyntax;
  /** Null for tools without tests. */
  testFile: (CodeGenerator<TestFileInput> & { framework?: { name: string; url: string } }) | null;
}
