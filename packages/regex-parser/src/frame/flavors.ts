import type { StateView } from "./state.ts";

/** The ids of the ten flavours. */
export const RegexFlavor = {
  PCRE: "pcre",
  PCRE2: "pcre2",
  JAVASCRIPT: "javascript",
  PYTHON: "python",
  GOLANG: "golang",
  JAVA: "java",
  DOTNET: "dotnet",
  RUST: "rust",
  POSIX_ERE: "posix_ere",
  POSIX_BRE: "posix_bre",
} as const;

export type RegexFlavor = (typeof RegexFlavor)[keyof typeof RegexFlavor];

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
  /** Code-unit width of the engine. */
  utfMode?: 8 | 16 | 32;
  /** Greatest width of a lookbehind alternative; 0 means that its length must be fixed. */
  maxVariableLengthLookbehind?: number;
}

export type FeatureFlagsByFlavor = Partial<Record<RegexFlavor, FeatureFlags>>;

export declare function getFlavorFlags(flavor: RegexFlavor): FlavorFlags;
export declare function featureFlagDefaults(flavor: RegexFlavor): FeatureFlags;
export declare function resolveFeatureFlags(
  flavor: RegexFlavor,
  featureFlags?: FeatureFlagsByFlavor,
): FeatureFlags;
export declare function allowsQuantifiedLookaround(flavor: RegexFlavor): boolean;
export declare function codeUnitsSplitCharacters(state: StateView): boolean;
