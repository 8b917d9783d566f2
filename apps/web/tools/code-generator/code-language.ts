import type { PatternConversion } from "@sievelab/regex-converter";
import type { FeatureFlags, RegexFlavor, Token } from "@sievelab/regex-parser";
import type { UnitTest } from "@sievelab/schemas";

/** The pattern as the workspace holds it. */
export interface PatternSource {
  regex: string;
  flags: string;
  delimiter: string;
  flavor: RegexFlavor;
}

/** What a program is to do with the pattern. */
export interface ProgramRequest extends PatternSource {
  substString: string;
  /** The program replaces in the texts; else it lists the matches. */
  isSubstituting: boolean;
  isGlobal: boolean;
  testStrings: readonly { name: string; value: string }[];
}

/** The same with the pattern as the language reads it. */
export interface ProgramInput extends ProgramRequest {
  conversion: PatternConversion;
  /** Each name once. */
  namedGroups: readonly string[];
}

/** Who reads the pattern in a language: an engine with a flavour of its own here, or nearly. */
export interface PatternReader {
  flavor: RegexFlavor;
  /** Which tokens it reads as the flavour does; all when absent. */
  isRead?: (token: Token) => boolean;
  /** What it has beyond the flavour's engine. */
  featureFlags?: FeatureFlags;
  /** Which of the flavour's flags it has; all when absent. */
  knownFlags?: string;
  /** A flag with which its classes hold what those of other flavours hold. */
  asciiFlag?: string;
  /** A flag with which they hold letters of all scripts, as those of Python and .NET do. */
  unicodeFlag?: string;
  /** A flag that it has without being told. */
  ownFlag?: string;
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
  /** Whether the language reads the editor's own text as the editor does. */
  readsAsTyped?: (flavor: RegexFlavor, substString: string) => boolean;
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
export interface CodeGenerator<Input, Request = Input> {
  filename: string;
  generate: (input: Input) => string;
  /** Why this target cannot express what is asked for, translated; null when it can. */
  getUnavailableReason?: (request: Request) => string | null;
}

/** A language or tool that the pattern can be taken to. */
export interface CodeLanguage {
  /** The page that explains its regular expressions. */
  reference: string;
  /** The name of its grammar in the syntax highlighter. */
  syntax: string;
  /** Who reads there what was written for a flavour. */
  getReader: (flavor: RegexFlavor) => PatternReader;
  /** It is a command, whose script does not run at all where the pattern cannot be written. */
  isTool?: true;
  program: CodeGenerator<ProgramInput, ProgramRequest>;
  /** For programs that take the replacement already translated. */
  replacement?: ReplacementSyntax;
  /** Null for tools without tests. */
  testFile: (CodeGenerator<TestFileInput> & { framework?: { name: string; url: string } }) | null;
}
