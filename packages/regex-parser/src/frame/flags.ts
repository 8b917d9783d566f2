import { pcre2ResetFlags, pcre2RestrictionFlags } from "./character-tables.ts";
import { getFlavorFlags, type RegexFlavor } from "./flavors.ts";
import type { InvalidFlagsBehavior } from "./state.ts";

/** What an inline modifier does to the flags in force. */
export interface FlagChange {
  flags: string[];
  added: string[];
  removed: string[];
  /** A flag was named twice. */
  hasDuplicateDefinitions: boolean;
}

export type IdentifierParsingMode = "ascii" | "unicode" | "bmp-unicode" | "javascript";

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

const lineTerminatorCharacters: ReadonlyMap<string, string> = new Map([
  ["\\0", "\0"],
  ["\\n", "\n"],
  ["\\r", "\r"],
  ["\\r\\n", "\r\n"],
  ["\\f", "\f"],
  ["\\v", "\v"],
  ["\\x85", "\u0085"],
  ["\\u0085", "\u0085"],
  ["\\u2028", "\u2028"],
  ["\\u2029", "\u2029"],
]);

const lineFeed = ["\\n"];
const posixLineTerminators = ["\\n", "\\r", "\\f", "\\x85", "\\u2028", "\\u2029"];

const flavorLineTerminators: Record<RegexFlavor, readonly string[]> = {
  pcre: lineFeed,
  pcre2: lineFeed,
  javascript: ["\\n", "\\r", "\\u2028", "\\u2029"],
  python: lineFeed,
  golang: lineFeed,
  java: ["\\r\\n", "\\n", "\\r", "\\u2028", "\\u2029", "\\u0085"],
  dotnet: lineFeed,
  rust: lineFeed,
  posix_ere: posixLineTerminators,
  posix_bre: posixLineTerminators,
};

/**
 * Reads the flags of a pattern, each once, in order of first appearance.
 *
 * Under "throw" it raises an error for a flag that the flavour lacks and for a second one of flags that exclude each
 * other; under "sanitize" it drops them.
 */
export function validateFlags(
  flavor: RegexFlavor,
  flags: string,
  behavior: InvalidFlagsBehavior = "throw",
): string[] {
  const { getAvailable, mutuallyExclusive } = getFlavorFlags(flavor);
  const available = getAvailable();
  let exclusive: string | undefined;
  let accepted = "";
  for (const flag of flags) {
    if (!available.has(flag)) {
      if (behavior === "sanitize") continue;
      throw new Error(`Flag '${flag}' is not supported for flavor '${flavor}'.`);
    }
    if (mutuallyExclusive.includes(flag)) {
      exclusive ??= flag;
      if (flag !== exclusive) {
        if (behavior === "sanitize") continue;
        throw new Error(`The flags "${mutuallyExclusive.join(",")}" are mutually exclusive flags.`);
      }
    }
    accepted += flag;
  }
  return applyModifiers([], splitFlagString(accepted, available), [], flavor).flags;
}

/** Reads flag names from the start of a text; where several fit, the first of `names` wins. */
export function splitFlagString(text: string, names: Iterable<string>): string[] {
  const candidates = [...names];
  const found: string[] = [];
  let index = 0;
  while (index < text.length) {
    const name = candidates.find((candidate) => text.startsWith(candidate, index));
    if (!name) break;
    found.push(name);
    index += name.length;
  }
  return found;
}

/** Replaces PCRE2's short names by the flags that they stand for. */
function expandFlagAliases(flags: readonly string[]): string[] {
  return flags.flatMap((flag) => {
    if (flag === "a") return [...pcre2RestrictionFlags];
    return flag === "xx" ? ["x", "xx"] : flag;
  });
}

export function isExtendedMode(flags: readonly string[]): boolean {
  return flags.includes("x") || flags.includes("xx");
}

function applyFlagChanges(
  current: readonly string[],
  added: readonly string[],
  removed: readonly string[],
): FlagChange {
  const turnedOn = new Set(added);
  const turnedOff = new Set(removed);
  const flags = new Set([...current, ...added]);
  for (const flag of removed) flags.delete(flag);
  return {
    flags: [...flags],
    added: [...turnedOn],
    removed: [...turnedOff],
    hasDuplicateDefinitions: hasDuplicates([...added, ...removed]),
  };
}

function applyPcre2FlagChanges(
  current: readonly string[],
  added: readonly string[],
  removed: readonly string[],
  reset: boolean,
): FlagChange {
  const flags = new Set(expandFlagAliases(current));
  if (reset) for (const flag of pcre2ResetFlags) flags.delete(flag);

  const turnedOn = expandFlagAliases(added);
  if (turnedOn.includes("aP")) turnedOn.push("aT");
  const turnedOff = expandFlagAliases(removed);
  if (turnedOff.includes("aP")) turnedOff.push("aT");
  if (turnedOff.includes("x")) turnedOff.push("xx");
  for (const flag of turnedOn) flags.add(flag);
  for (const flag of turnedOff) flags.delete(flag);

  const wasSwitchedOff = (flag: string) =>
    expandFlagAliases([flag]).some((member) => !flags.has(member));
  return {
    flags: [...flags],
    added: [...new Set(added)],
    removed: reset ? current.filter(wasSwitchedOff) : [...new Set(removed)],
    hasDuplicateDefinitions: hasDuplicates([...added, ...removed]),
  };
}

/** Java's "U" brings "u" along when it is turned on, and takes it away when it is turned off. */
function applyJavaFlagChanges(
  current: readonly string[],
  added: readonly string[],
  removed: readonly string[],
): FlagChange {
  const change = applyFlagChanges(current, added, removed);
  if (removed.includes("U")) {
    change.flags = change.flags.filter((flag) => flag !== "u");
  } else if (added.includes("U") && !removed.includes("u") && !change.flags.includes("u")) {
    change.flags.push("u");
  }
  return change;
}

/** Turns flags on and then others off, as an inline modifier does; `reset` is PCRE2's "^". */
export function applyModifiers(
  current: readonly string[],
  added: readonly string[],
  removed: readonly string[],
  flavor: RegexFlavor,
  reset = false,
): FlagChange {
  switch (flavor) {
    case "pcre2":
      return applyPcre2FlagChanges(current, added, removed, reset);
    case "java":
      return applyJavaFlagChanges(current, added, removed);
    default:
      return applyFlagChanges(current, added, removed);
  }
}

function hasDuplicates(names: readonly string[]): boolean {
  return new Set(names).size < names.length;
}

/** The flavour's line terminators in escaped form. */
export function defaultLineTerminators(flavor: RegexFlavor): readonly string[] {
  return flavorLineTerminators[flavor];
}

/** The line terminators that the flags select; none where flags do not change them. */
export function flagLineTerminators(
  flavor: RegexFlavor,
  flags: readonly string[],
): readonly string[] | undefined {
  switch (flavor) {
    case "java":
      return flags.includes("d") ? lineFeed : defaultLineTerminators(flavor);
    case "rust":
      return flags.includes("R") ? ["\\r\\n", "\\r", "\\n"] : defaultLineTerminators(flavor);
    default:
      return undefined;
  }
}

export function unescapeLineTerminator(escaped: string): string {
  const characters = lineTerminatorCharacters.get(escaped);
  if (characters === undefined) throw new Error(`Unknown line terminator: ${escaped}`);
  return characters;
}

/** The characters of escaped line terminators, longest first. */
export function lineTerminatorStrings(escaped: readonly string[]): string[] {
  return escaped.map(unescapeLineTerminator).sort((a, b) => b.length - a.length);
}

/** How a flavour reads and matches Unicode under the flags; an override replaces its own field only. */
export function resolveUnicodeConfig(
  flavor: RegexFlavor,
  flags: readonly string[],
  overrides: Readonly<UnicodeOverrides> = {},
): UnicodeConfig {
  const computed = computeUnicodeConfig(flavor, flags);
  return {
    matchingEnabled: overrides.matchingEnabled ?? computed.matchingEnabled,
    syntaxEnabled: computed.syntaxEnabled,
    parsingEnabled: overrides.parsingEnabled ?? computed.parsingEnabled,
    identifierParsingMode: overrides.identifierParsingMode ?? computed.identifierParsingMode,
    overrides,
  };
}

function computeUnicodeConfig(
  flavor: RegexFlavor,
  flags: readonly string[],
): Omit<UnicodeConfig, "overrides"> {
  const has = (flag: string) => flags.includes(flag);
  const byCodePoint = (
    matchingEnabled: boolean,
    identifierParsingMode: UnicodeConfig["identifierParsingMode"] = "unicode",
  ) => ({ matchingEnabled, syntaxEnabled: true, parsingEnabled: true, identifierParsingMode });
  switch (flavor) {
    case "pcre":
    case "pcre2":
      return {
        matchingEnabled: has("u"),
        syntaxEnabled: true,
        parsingEnabled: has("u"),
        identifierParsingMode: flavor === "pcre2" && has("u") ? "unicode" : "ascii",
      };
    case "javascript": {
      const unicode = has("u") || has("v");
      return {
        matchingEnabled: false,
        syntaxEnabled: unicode,
        parsingEnabled: unicode,
        identifierParsingMode: "javascript",
      };
    }
    case "python":
      return byCodePoint(!has("a"));
    case "golang":
      return byCodePoint(false);
    case "java":
      return byCodePoint(has("U"), "ascii");
    case "dotnet":
      return {
        matchingEnabled: true,
        syntaxEnabled: true,
        parsingEnabled: false,
        identifierParsingMode: "bmp-unicode",
      };
    case "rust":
      return byCodePoint(has("u"));
    case "posix_ere":
    case "posix_bre":
      return byCodePoint(true);
  }
}

/** Whether constructs that need backtracking are errors. */
export function isBacktrackingDisabled(flavor: RegexFlavor, flags: readonly string[]): boolean {
  return flavor === "dotnet" && flags.includes("N");
}
