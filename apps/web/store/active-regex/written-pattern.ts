import { isFlagShared } from "@sievelab/regex-converter/shared-flags";
import type { RegexFlavor } from "@sievelab/regex-parser";
import type { RegexData } from "@sievelab/schemas";
import { normalizeFlags, switchFlavor } from "../../engines/index.ts";

/** The pattern as it reads in a flavour, which may lack some of its flags. */
export function readInFlavor(written: RegexData, flavor: RegexFlavor): RegexData {
  const { regex, flags, delimiter } = written;
  return flavor === written.flavor
    ? { regex, flags, delimiter, flavor }
    : { regex, ...switchFlavor(written, flavor) };
}

/**
 * The pattern in the flavour that it was written in. While others are only looked at, each of them reads
 * it from there, so that no look costs it a flag; flags that are switched meanwhile count.
 */
export function getWritten<Pattern extends RegexData>(
  present: Pattern,
  written: Pattern | undefined,
): Pattern {
  const { regex, flags, flavor } = present;
  if (written?.regex !== regex || written.flavor === flavor) return present;
  const given = readInFlavor(written, flavor).flags;
  const switched = [...given, ...flags].filter(
    (flag) => given.includes(flag) !== flags.includes(flag),
  );
  // Who needs a flag that the first flavour lacks writes for the present one.
  if (!switched.every((flag) => isFlagShared(flag, flavor, written.flavor))) return present;
  const kept = [...written.flags].filter((flag) => !switched.includes(flag));
  const added = [...flags].filter((flag) => switched.includes(flag));
  return { ...written, flags: normalizeFlags(written.flavor, [...kept, ...added].join("")) };
}
