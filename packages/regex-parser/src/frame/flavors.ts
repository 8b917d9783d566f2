import type { StateView } from "./state.ts";

/** The ids of the ten flavours. */
export const REGEX_FLAVORS = [
  "pcre",
  "pcre2",
  "javascript",
  "python",
  "golang",
  "java",
  "dotnet",
  "rust",
  "posix_ere",
  "posix_bre",
] as const;

export type RegexFlavor = (typeof REGEX_FLAVORS)[number];

/** Which flag letters a flavour accepts. */
export interface FlavorFlags {
  readonly getAvailable: () => ReadonlySet<string>;
  /** Letters of which a pattern may use at most one. */
  readonly mutuallyExclusive: readonly string[];
}

/** The feature switches of all flavours; a flavour without features has none of them. */
export interface FeatureFlags {
  lookbehind?: boolean;
  namedGroups?: boolean;
  modifierGroups?: boolean;
  duplicateNamedSubpatterns?: boolean;
  unicodeProperties?: boolean;
  callouts?: boolean;
  /** References to groups, which grep and sed take in extended patterns, too. */
  backreferences?: boolean;
  /** Code-unit width of the engine. */
  utfMode?: 8 | 16 | 32;
  /** Greatest width of a lookbehind alternative; 0 means that its length must be fixed. */
  maxVariableLengthLookbehind?: number;
}

export type FeatureFlagsByFlavor = Partial<Record<RegexFlavor, FeatureFlags>>;

const flavorFlags: Record<RegexFlavor, FlavorFlags> = {
  pcre: defineFlags("gmisxuUDAJX"),
  pcre2: defineFlags("gmisxuUDAJnr"),
  javascript: defineFlags("gmisudyv", ["u", "v"]),
  golang: defineFlags("gmisU"),
  python: defineFlags("gmisuxa", ["a", "u"]),
  java: defineFlags("gmisxuUd"),
  dotnet: defineFlags("gmisxnNR", ["N", "R"]),
  rust: defineFlags("gmisxUuR"),
  posix_ere: defineFlags("gmis"),
  posix_bre: defineFlags("gmis"),
};

const defaultFeatureFlags: FeatureFlagsByFlavor = {
  javascript: {
    lookbehind: true,
    namedGroups: true,
    modifierGroups: true,
    duplicateNamedSubpatterns: true,
    unicodeProperties: true,
  },
  pcre: { callouts: true, utfMode: 8 },
  pcre2: { callouts: true, maxVariableLengthLookbehind: 255, utfMode: 8 },
  posix_ere: { backreferences: false },
};

const quantifiedLookaroundFlavors: ReadonlySet<RegexFlavor> = new Set<RegexFlavor>([
  "pcre",
  "pcre2",
  "dotnet",
  "python",
]);

function defineFlags(letters: string, mutuallyExclusive: readonly string[] = []): FlavorFlags {
  const available = new Set(letters);
  return { getAvailable: () => available, mutuallyExclusive };
}

export function getFlavorFlags(flavor: RegexFlavor): FlavorFlags {
  return flavorFlags[flavor];
}

/** The flavour's defaults overlaid with what the caller sets for it. */
export function resolveFeatureFlags(
  flavor: RegexFlavor,
  featureFlags?: FeatureFlagsByFlavor,
): FeatureFlags {
  const defaults = defaultFeatureFlags[flavor];
  return defaults ? { ...defaults, ...featureFlags?.[flavor] } : {};
}

export function allowsQuantifiedLookaround(flavor: RegexFlavor): boolean {
  return quantifiedLookaroundFlavors.has(flavor);
}

/** Whether an escape for a single code unit can split a character. */
export function codeUnitsSplitCharacters(state: StateView): boolean {
  if (!state.unicode.parsingEnabled) return false;
  const { flavor, featureFlags } = state.env;
  return flavor === "pcre" || (flavor === "pcre2" && featureFlags.utfMode !== 32);
}
