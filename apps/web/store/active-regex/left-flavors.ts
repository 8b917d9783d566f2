import { isFlagShared } from "@sievelab/regex-converter/shared-flags";
import type { RegexFlavor } from "@sievelab/regex-parser";
import type { RegexData } from "@sievelab/schemas";
import { normalizeRegexConfig, type RegexConfig, switchFlavor } from "../../engines/index.ts";

/** What a pattern had under the flavours that it was taken from, and could not take along. */
export type LeftFlavors = Partial<Record<RegexFlavor, LeftFlavor>>;

interface LeftFlavor extends Omit<RegexData, "flavor"> {
  hadUnicode: boolean;
}

/**
 * Takes a pattern to another flavour. One that comes back as it left gets its flags and delimiter back:
 * without them it would be another pattern.
 */
export function takeToFlavor(
  { regex, flags, delimiter, flavor }: RegexData,
  target: RegexFlavor,
  left: LeftFlavors,
): RegexConfig {
  const next = switchFlavor({ flavor, flags }, target);
  const known = left[target];
  const lost = [...flags].filter((flag) => !isFlagShared(flag, flavor, target)).join("");
  left[flavor] = { regex, flags: lost, delimiter, hadUnicode: flags.includes("u") };
  if (known?.regex !== regex) return next;
  // Rust gives Unicode mode to every pattern.
  const kept = flavor === "rust" && !known.hadUnicode ? next.flags.replace("u", "") : next.flags;
  return normalizeRegexConfig({ ...known, flavor: target, flags: kept + known.flags });
}
