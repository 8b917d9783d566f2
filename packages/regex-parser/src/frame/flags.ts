import type { RegexFlavor } from "./flavors.ts";
import type { InvalidFlagsBehavior } from "./state.ts";

/** What an inline modifier does to the flags in force. */
export interface FlagChange {
  flags: string[];
  added: string[];
  removed: string[];
  /** A flag was named twice. */
  hasDuplicateDefinitions: boolean;
}

export type IdentifierParsingMode = "ascii" | "unicode" | "bmp-unicode";

export interface UnicodeOverrides {
  matchingEnabled?: boolean;
  parsingEnabled?: boolean;
  identifierParsingMode?: IdentifierParsingMode;
}

export interface UnicodeConfig {
  /** Shorthands, word boundaries and classes match beyond ASCII. */
  matchingEnabled: boolean;
  /** Property escapes, braced code points and the like are read. */
  syntaxEnabled: boolean;
  /** The text is read by code point, not by code unit. */
  parsingEnabled: boolean;
  identifierParsingMode: IdentifierParsingMode;
  overrides: Readonly<UnicodeOverrides>;
}

export declare function validateFlags(
  flavor: RegexFlavor,
  flags: string,
  behavior?: InvalidFlagsBehavior,
): string[];
export declare function splitFlagString(text: string, names: Iterable<string>): string[];
export declare function expandFlagAliases(flags: readonly string[]): string[];
export declare function isExtendedMode(flags: readonly string[]): boolean;
export declare function applyFlagChanges(
  current: readonly string[],
  added: readonly string[],
  removed: readonly string[],
): FlagChange;
export declare function applyPcre2FlagChanges(
  current: readonly string[],
  added: readonly string[],
  removed: readonly string[],
  reset: boolean,
): FlagChange;
export declare function applyJavaFlagChanges(
  current: readonly string[],
  added: readonly string[],
  removed: readonly string[],
): FlagChange;
export declare function applyModifierString(
  current: readonly string[],
  text: string,
  names: Iterable<string>,
  flavor: RegexFlavor,
  reset: boolean,
): FlagChange;
export declare function defaultLineTerminators(flavor: RegexFlavor): readonly string[];
export declare function flagLineTerminators(
  flavor: RegexFlavor,
  flags: readonly string[],
): readonly string[] | undefined;
export declare function unescapeLineTerminator(escaped: string): string;
export declare function lineTerminatorStrings(escaped: readonly string[]): string[];
export declare function resolveUnicodeConfig(
  flavor: RegexFlavor,
  flags: readonly string[],
  overrides?: Readonly<UnicodeOverrides>,
): UnicodeConfig;
export declare function isBacktrackingDisabled(
  flavor: RegexFlavor,
  flags: readonly string[],
): boolean;
