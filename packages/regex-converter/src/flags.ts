import { getFlavorFlags, type RegexFlavor, resolveUnicodeConfig } from "@sievelab/regex-parser";
import { flagTable, isFlagShared } from "./shared-flags.ts";
import { listSyntax } from "./target/target-syntax.ts";

/** What the rules need of the target's flags. */
export interface ConversionRequirements {
  unicodeMode: boolean;
  /** The target ignores the case of letters outside ASCII too. */
  wideCases: boolean;
  /** A group name comes more than once. */
  duplicateNames: boolean;
  /** A class intersects or subtracts, which JavaScript has only with flag v. */
  javascriptUnicodeSets: boolean;
  /** Flags that the pattern itself switches at its start, where the target cannot. */
  leadingFlags: readonly FlagSwitch[];
}

interface FlagSwitch {
  on: readonly string[];
  off: readonly string[];
}

/** The first flag of the source that no other flavour can follow. */
export function findUnsupportedFlag(
  flags: readonly string[],
  source: RegexFlavor,
): string | undefined {
  return flags.find((flag) => flagTable[source].unsupported?.includes(flag));
}

/** The flags that mean for the target what the source's mean, with those that the rules need. */
export function convertGlobalFlags(
  flags: readonly string[],
  source: RegexFlavor,
  target: RegexFlavor,
  {
    unicodeMode,
    wideCases,
    duplicateNames,
    javascriptUnicodeSets,
    leadingFlags,
  }: ConversionRequirements,
  knownFlags?: string,
): string {
  const isKnown = (flag: string) => knownFlags === undefined || knownFlags.includes(flag);
  const wanted = leadingFlags
    .reduce<readonly string[]>(
      (before, { on, off }) => [...before.filter((flag) => !off.includes(flag)), ...on],
      flags,
    )
    .filter(isKnown);
  if (source === target) return [...new Set(wanted)].join("");
  const available = getFlavorFlags(target).getAvailable();
  const usesSets = target === "javascript" && javascriptUnicodeSets;
  const converted = new Set(
    wanted.filter(
      (flag) =>
        available.has(flag) && isFlagShared(flag, source, target) && !(usesSets && flag === "u"),
    ),
  );
  if (usesSets && available.has("v")) converted.add("v");
  if (unicodeMode && available.has("u") && !converted.has("v")) {
    const isUnicode = resolveUnicodeConfig(target, [...converted]).parsingEnabled;
    if (target === "rust" || !isUnicode) converted.add("u");
  }
  // JavaScript and Python know all cases without it.
  const needsFlag = target !== "javascript" && target !== "python";
  if (wideCases && needsFlag && available.has("u")) converted.add("u");
  if (duplicateNames && available.has("J") && isKnown("J")) converted.add("J");
  return [...converted].join("");
}

/** The flags of inline modifiers that the target does not need, since tokens express what they do. */
export function listDroppedModifiers(source: RegexFlavor, target: RegexFlavor): Set<string> {
  const offered = listInlineFlags(target);
  const dropped = [..."xUun"].filter(
    (flag) => !isFlagShared(flag, source, target) || !offered.has(flag),
  );
  return new Set(source === target ? dropped : [...dropped, ...(flagTable[source].lowered ?? "")]);
}

/** The flags that a part of a pattern can switch in the flavour. */
function listInlineFlags(flavor: RegexFlavor): ReadonlySet<string> {
  for (const { type, kind, template } of listSyntax(flavor)) {
    if (type !== "group" || kind !== "modifier") continue;
    for (const element of template) {
      if (element.type === "slot" && element.source?.type === "table") return element.source.values;
    }
  }
  return new Set();
}
