import type { UnicodePropertyToken } from "../../frame/tokens.ts";

/** What the name in a property escape denotes. */
export type UnicodePropertyKind = UnicodePropertyToken["kind"];
export type KnownPropertyKind = Exclude<UnicodePropertyKind, "unknown">;

/** The names of one kind of property in one flavour's spelling. */
export interface PropertyNameSet {
  readonly values: readonly string[];
  has(name: string): boolean;
}

/** Splits a table of names with blanks between them. */
export function words(table: string): string[] {
  return table.trim().split(/\s+/);
}

/** Makes a name set; two names are the same when `toComparable` gives the same text for both. */
export function createPropertyNameSet(
  values: readonly string[],
  toComparable: (name: string) => string = (name) => name,
): PropertyNameSet {
  let set: ReadonlySet<string> | undefined;
  return {
    values,
    has(name) {
      set ??= new Set(values.map(toComparable));
      return set.has(toComparable(name));
    },
  };
}

/** The ways to write a property that a flavour may lack. */
type PropertyForm =
  /** A key, a delimiter and a value. */
  | "keyedFormat"
  | "keyedGeneralCategory"
  /** "Is" and a name. */
  | "isSyntax"
  | "isSyntaxBlock"
  /** "In" and a block's name. */
  | "inSyntax"
  | ImplicitForm;

/** A name of one kind, with nothing to say which. */
type ImplicitForm =
  | "implicitGeneralCategory"
  | "implicitBinary"
  | "implicitBlock"
  | "implicitBidiClass"
  | "implicitScript";

/** How a flavour writes Unicode properties. */
export interface UnicodePropertyConfig {
  normalizeKey?: (key: string) => string;
  /** Turns a name into the spelling of the name sets; `whole` is the body in which it stands. */
  normalizeValue?: (name: string, whole: string) => string;
  /** Whitespace around the body counts for nothing; so it is when absent. */
  trimBody?: boolean;
  /** "=" when absent. */
  delimiter?: "=" | ":" | "both";
  /** A value that its key doesn't know may name a binary property; so it is when absent. */
  allowBinaryKeyedValueFallback?: boolean;
  /** Every form that is not false here. */
  supports?: Partial<Record<PropertyForm, boolean>>;
  properties: Partial<Record<KnownPropertyKind, PropertyNameSet>>;
  /** The binary properties that hold strings, not only single characters. */
  stringProperties?: PropertyNameSet;
}

const separators = /[_\p{White_Space}-]+/gu;

/** Makes one underscore of each run of underscores, hyphens and whitespace. */
export function joinWithUnderscores(name: string): string {
  return name.replace(separators, "_");
}

/** Lower-cases a name and leaves out its underscores, hyphens and whitespace. */
export function squashName(name: string): string {
  return name.toLowerCase().replace(separators, "");
}

const defaultKeyNormalizer = (key: string) => joinWithUnderscores(key.toLowerCase());

/** The properties that may stand as a key. */
const keyedPropertyNames: readonly {
  kind: KnownPropertyKind;
  name: string;
  alias: string;
}[] = [
  { kind: "category", name: "General_Category", alias: "gc" },
  { kind: "script", name: "Script", alias: "sc" },
  { kind: "script-extension", name: "Script_Extensions", alias: "scx" },
  { kind: "block", name: "Block", alias: "blk" },
  { kind: "bidi-class", name: "Bidi_Class", alias: "bc" },
];

/** The kinds that a bare name is tried against, in this order. */
const implicitPropertyKinds: readonly { kind: KnownPropertyKind; form: ImplicitForm }[] = [
  { kind: "category", form: "implicitGeneralCategory" },
  { kind: "binary", form: "implicitBinary" },
  { kind: "block", form: "implicitBlock" },
  { kind: "bidi-class", form: "implicitBidiClass" },
  { kind: "script", form: "implicitScript" },
];

export function supportsForm(config: UnicodePropertyConfig, form: PropertyForm): boolean {
  return config.supports?.[form] !== false;
}

export function isKnownPropertyName(
  config: UnicodePropertyConfig,
  kind: KnownPropertyKind,
  name: string,
): boolean {
  return config.properties[kind]?.has(name) ?? false;
}

function allowsKeyedForm(config: UnicodePropertyConfig, kind: KnownPropertyKind): boolean {
  return kind !== "category" || supportsForm(config, "keyedGeneralCategory");
}

/** Whether a bare name may be of the kind. */
function allowsImplicitKind(config: UnicodePropertyConfig, kind: KnownPropertyKind): boolean {
  const row = implicitPropertyKinds.find((candidate) => candidate.kind === kind);
  return row !== undefined && kind in config.properties && supportsForm(config, row.form);
}

/** Lists the kinds that a bare name may be of. */
export function listImplicitPropertyKinds(config: UnicodePropertyConfig): KnownPropertyKind[] {
  return implicitPropertyKinds
    .map(({ kind }) => kind)
    .filter((kind) => allowsImplicitKind(config, kind));
}

/** Lists what a keyed body may begin with, such as "Script=". */
export function listKeyedPropertyPrefixes(config: UnicodePropertyConfig): string[] {
  if (!supportsForm(config, "keyedFormat")) return [];
  const { delimiter = "=" } = config;
  const delimiters = delimiter === "both" ? ["=", ":"] : [delimiter];
  return keyedPropertyNames
    .filter(({ kind }) => kind in config.properties && allowsKeyedForm(config, kind))
    .flatMap(({ name }) => delimiters.map((mark) => name + mark));
}

/** Cuts a body at its delimiter; none when it has none, or when the flavour has no keys. */
export function splitKeyedPropertyBody(
  body: string,
  config: UnicodePropertyConfig,
): { key: string; delimiter: string; value: string } | undefined {
  if (!supportsForm(config, "keyedFormat")) return undefined;
  const { delimiter = "=" } = config;
  const found = (delimiter === "both" ? ["=", ":"] : [delimiter]).find((mark) =>
    body.includes(mark),
  );
  if (!found) return undefined;
  const at = body.indexOf(found);
  return { key: body.slice(0, at), delimiter: found, value: body.slice(at + 1) };
}

/** The kind of property that a key asks for. */
export function resolvePropertyKey(
  key: string,
  config: UnicodePropertyConfig,
): KnownPropertyKind | undefined {
  const { normalizeKey = defaultKeyNormalizer } = config;
  const wanted = normalizeKey(key);
  const row = keyedPropertyNames.find(
    ({ kind, name, alias }) =>
      allowsKeyedForm(config, kind) &&
      [name, alias].some((candidate) => normalizeKey(candidate) === wanted),
  );
  return row?.kind;
}
