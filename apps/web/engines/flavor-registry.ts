import { isFlagShared } from "@sievelab/regex-converter/shared-flags";
import {
  type FeatureFlags,
  type FeatureFlagsByFlavor,
  getClosingDelimiter,
  getDelimiters,
  getFlavorFlags,
  REGEX_FLAVORS,
  type RegexFlavor,
  validateFlags,
} from "@sievelab/regex-parser";
import { isRecord } from "@sievelab/shared";

/** How a flavour is shown, and which pattern settings are valid for it. */
interface FlavorInfo {
  flavor: RegexFlavor;
  label: string;
  /** What a pattern may stand between; the first is the default. */
  delimiters: readonly string[];
  /** Flags of a new pattern. */
  defaultFlags: string;
  /** The execution trace is offered. */
  canDebug: boolean;
  delimiterPrefix: string;
  delimiterSyntax: "plain" | "python-raw" | "dotnet-verbatim" | "rust-raw";
  /** Flags of the flavour that the running host cannot execute. */
  unavailableFlags: ReadonlySet<string>;
}

/** A flavour with flags and a delimiter that it accepts. */
export interface RegexConfig {
  flavor: RegexFlavor;
  flags: string;
  delimiter: string;
}

export interface DefaultRegexConfig {
  defaultFlavor: RegexFlavor;
  defaultFlags: string;
  defaultDelimiter: string;
}

export interface NormalizeOptions {
  /** Taken when the flavour is not known. */
  fallbackFlavor?: unknown;
  /** Wins over the flags that exclude it. */
  preferredFlag?: string | null;
}

// In the order in which flavours are listed to the user.
const flavorRegistry: Readonly<Record<RegexFlavor, FlavorInfo>> = {
  pcre2: describeFlavor("pcre2", "PCRE2 (PHP)", { canDebug: true }),
  javascript: describeFlavor("javascript", "JavaScript"),
  python: describeFlavor("python", "Python", {
    defaultFlags: "gmu",
    delimiterPrefix: "r",
    delimiterSyntax: "python-raw",
  }),
  golang: describeFlavor("golang", "Golang"),
  java: describeFlavor("java", "Java"),
  dotnet: describeFlavor("dotnet", ".NET 10.0 (C#)", {
    delimiterPrefix: "@",
    delimiterSyntax: "dotnet-verbatim",
  }),
  rust: describeFlavor("rust", "Rust", {
    defaultFlags: "gmu",
    delimiterPrefix: "r",
    delimiterSyntax: "rust-raw",
  }),
  posix_ere: describeFlavor("posix_ere", "POSIX ERE"),
  posix_bre: describeFlavor("posix_bre", "POSIX BRE (grep/sed)"),
  pcre: describeFlavor("pcre", "PCRE (Legacy)"),
};

const javaScriptFeatures: FeatureFlags = {};

/**
 * The parser's switches for patterns that the engines here run. The PCRE engines are 16-bit builds
 * and use callouts for themselves. Those of JavaScript are filled in once the host has been probed.
 */
export const PARSER_FEATURE_FLAGS: FeatureFlagsByFlavor = {
  pcre: { utfMode: 16, callouts: false },
  pcre2: { utfMode: 16, callouts: false },
  javascript: javaScriptFeatures,
};

/** Records what the host's own engine supports. Must happen before the first pattern is parsed. */
export function setJavaScriptFeatureFlags(features: FeatureFlags): void {
  Object.assign(javaScriptFeatures, features);
}

/** Records the flags that the host cannot execute, in place of those recorded before. */
export function setUnavailableFlags(flavor: RegexFlavor, flags: Iterable<string>): void {
  getFlavorInfo(flavor).unavailableFlags = new Set(flags);
}

export function getFlavorInfo(flavor: unknown): FlavorInfo {
  return flavorRegistry[resolveFlavor(flavor)];
}

export function getAllFlavorInfos(): FlavorInfo[] {
  return Object.values(flavorRegistry);
}

/** The flag letters that a pattern of this flavour may use on this host. */
export function getAvailableFlags(flavor: unknown): ReadonlySet<string> {
  const info = getFlavorInfo(flavor);
  const defined = getFlavorFlags(info.flavor).getAvailable();
  if (info.unavailableFlags.size === 0) return defined;
  return new Set([...defined].filter((flag) => !info.unavailableFlags.has(flag)));
}

/** The nearest flags that the flavour accepts; its default ones when `flags` is no text. */
export function normalizeFlags(
  flavor: unknown,
  flags: unknown,
  preferredFlag: string | null = null,
): string {
  const info = getFlavorInfo(flavor);
  const available = getAvailableFlags(info.flavor);
  const exclusive = getFlavorFlags(info.flavor).mutuallyExclusive;
  const wanted = (typeof flags === "string" ? flags : info.defaultFlags) + (preferredFlag ?? "");
  const excludesOthers =
    preferredFlag !== null && available.has(preferredFlag) && exclusive.includes(preferredFlag);
  const letters = [...wanted].filter(
    (flag) =>
      available.has(flag) &&
      !(excludesOthers && flag !== preferredFlag && exclusive.includes(flag)),
  );
  return validateFlags(info.flavor, letters.join(""), "sanitize").join("");
}

/** The delimiter itself when the flavour lists it, else the flavour's first one. */
export function normalizeDelimiter(flavor: unknown, delimiter: unknown): string {
  const { delimiters } = getFlavorInfo(flavor);
  return delimiters.find((listed) => listed === delimiter) ?? delimiters[0]!;
}

/** Turns any value into a flavour with flags and a delimiter that go with it. */
export function normalizeRegexConfig(config: unknown, options: NormalizeOptions = {}): RegexConfig {
  const fields = isRecord(config) ? config : {};
  const flavor = resolveFlavor(fields.flavor, options.fallbackFlavor);
  return {
    flavor,
    flags: normalizeFlags(flavor, fields.flags, options.preferredFlag),
    delimiter: normalizeDelimiter(flavor, fields.delimiter),
  };
}

/** What a pattern gets that goes over to another flavour: its flags stay as far as both have them. */
export function switchFlavor(
  { flavor, flags }: Pick<RegexConfig, "flavor" | "flags">,
  target: RegexFlavor,
): RegexConfig {
  const kept = [...flags].filter((flag) => isFlagShared(flag, flavor, target));
  // Without Unicode mode Rust refuses even the dot.
  if (target === "rust") kept.push("u");
  return normalizeRegexConfig({ flavor: target, flags: kept.join("") });
}

/** The same for the settings' three defaults. */
export function normalizeDefaultRegexConfig(
  settings: unknown = null,
  options: NormalizeOptions = {},
): DefaultRegexConfig {
  const fields = isRecord(settings) ? settings : {};
  const { flavor, flags, delimiter } = normalizeRegexConfig(
    {
      flavor: fields.defaultFlavor,
      flags: fields.defaultFlags,
      delimiter: fields.defaultDelimiter,
    },
    options,
  );
  return { defaultFlavor: flavor, defaultFlags: flags, defaultDelimiter: delimiter };
}

export function getDefaultRegexConfig(flavor: RegexFlavor = "pcre2"): RegexConfig {
  return normalizeRegexConfig({ flavor });
}

/** What is written before an opening delimiter. */
export function getDelimiterPrefix(flavor: unknown, delimiter: string): string {
  const { delimiterPrefix, delimiterSyntax } = getFlavorInfo(flavor);
  // Behind C#'s at sign, all quotes but the first would belong to the pattern.
  return delimiterSyntax === "dotnet-verbatim" && delimiter !== '"' ? "" : delimiterPrefix;
}

/** The texts to show before and after a pattern. */
export function getDelimiterPair(
  flavor: unknown,
  delimiter: unknown,
): [opening: string, closing: string] {
  const { delimiterSyntax } = getFlavorInfo(flavor);
  const valid = normalizeDelimiter(flavor, delimiter);
  const opening = delimiterSyntax === "rust-raw" && valid !== '"' ? `${valid}"` : valid;
  const prefix = getDelimiterPrefix(flavor, valid);
  return [prefix + opening, getClosingDelimiter(getFlavorInfo(flavor).flavor, valid)];
}

function describeFlavor(
  flavor: RegexFlavor,
  label: string,
  rest: Partial<FlavorInfo> = {},
): FlavorInfo {
  return {
    flavor,
    label,
    delimiters: getDelimiters(flavor),
    defaultFlags: "gm",
    canDebug: false,
    delimiterPrefix: "",
    delimiterSyntax: "plain",
    unavailableFlags: new Set(),
    ...rest,
  };
}

function resolveFlavor(value: unknown, fallback?: unknown): RegexFlavor {
  return findFlavor(value) ?? findFlavor(fallback) ?? "pcre2";
}

function findFlavor(value: unknown): RegexFlavor | undefined {
  // Addresses and workspaces may name the library that runs POSIX ERE.
  if (value === "boost") return "posix_ere";
  return REGEX_FLAVORS.find((flavor) => flavor === value);
}
