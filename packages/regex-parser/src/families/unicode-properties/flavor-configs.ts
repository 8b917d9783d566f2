/*
 * Holds one description of Unicode property syntax for each flavour and picks the one that fits a
 * parser state. A config joins name sets with the normalizers that bring a written name into the
 * spelling of those sets, so table and normalizer must be changed together. Forms are allowed
 * unless `supports` turns them off. The configs are built once at load and shared by all callers,
 * while the lookup index of each set is made on its first use.
 */
import type { RegexFlavor } from "../../frame/flavors.ts";
import type { StateView } from "../../frame/state.ts";
import {
  createPropertyNameSet,
  joinWithUnderscores,
  type PropertyNameSet,
  squashName,
  type UnicodePropertyConfig,
  words,
} from "./config.ts";
import {
  dotnetBlocks,
  generalCategories,
  javaClasses,
  pcre2BidiClasses,
  pcreCategories,
} from "./fixed-names.ts";
import * as names from "./names.ts";
import { normalizePosixPropertyName, posixCategorySet, posixClassSet } from "./posix-names.ts";

/**
 * Has to be given explicitly where spelling counts, since a missing `normalizeValue` falls back to
 * `joinWithUnderscores`.
 */
const asWritten = (name: string) => name;

/**
 * Without `toComparable`, names must match the table exactly, case included.
 */
function tableSet(table: string, toComparable?: (name: string) => string): PropertyNameSet {
  return createPropertyNameSet(words(table), toComparable);
}

const categories = words(generalCategories);
const pcreNames = words(`${pcreCategories} ${generalCategories}`);

/**
 * Only bare names are left, tried as a category first and then as a script.
 */
const pcre: UnicodePropertyConfig = {
  supports: { keyedFormat: false, isSyntax: false, inSyntax: false },
  properties: { category: createPropertyNameSet(pcreNames), script: tableSet(names.pcreScripts) },
};

/**
 * One set serves two kinds; the key decides which of them is reported, "sc" or "scx".
 */
const pcre2Scripts = tableSet(names.pcre2Scripts);
/**
 * Names are squashed before the lookup, so the categories are lower-cased to match. In
 * "Script_Extensions: Greek" the key becomes "scriptextensions" and the value "greek". "gc=Lu"
 * stays unknown: the category key is turned off, and there is no fallback to binary properties.
 */
const pcre2: UnicodePropertyConfig = {
  normalizeKey: squashName,
  normalizeValue: squashName,
  delimiter: "both",
  allowBinaryKeyedValueFallback: false,
  supports: {
    keyedGeneralCategory: false,
    isSyntax: false,
    inSyntax: false,
    implicitBidiClass: false,
  },
  properties: {
    category: createPropertyNameSet([
      ...pcreNames.map((name) => name.toLowerCase()),
      "lc",
      "space",
    ]),
    binary: tableSet(names.pcre2BinaryProperties),
    script: pcre2Scripts,
    "script-extension": pcre2Scripts,
    "bidi-class": tableSet(pcre2BidiClasses),
  },
};

const javascriptScripts = tableSet(names.javascriptScripts);
/**
 * Nothing is normalized or trimmed, so "script=Greek" fails on its key and " Lu" on its blank. A
 * script needs a key, as bare script names are turned off.
 */
const javascript: UnicodePropertyConfig = {
  normalizeKey: asWritten,
  normalizeValue: asWritten,
  trimBody: false,
  allowBinaryKeyedValueFallback: false,
  supports: { isSyntax: false, inSyntax: false, implicitScript: false },
  properties: {
    category: tableSet(names.javascriptCategories),
    binary: tableSet(names.javascriptBinaryProperties),
    script: javascriptScripts,
    "script-extension": javascriptScripts,
  },
};

/** JavaScript with flag "v", which brings the properties of strings. */
const javascriptSets: UnicodePropertyConfig = {
  ...javascript,
  properties: {
    ...javascript.properties,
    binary: tableSet(`${names.javascriptBinaryProperties} ${names.javascriptStringProperties}`),
  },
  stringProperties: tableSet(names.javascriptStringProperties),
};

/**
 * Used both as the binary set and inside the normalizer below.
 */
const javaClassSet = tableSet(javaClasses);
const java: UnicodePropertyConfig = {
  // A body such as "IsAlphabetic" is a class name as a whole, so it is kept, although the caller
  // has already cut "Is" from `name`. "IsLatin" is not in the class table and is looked up as
  // "Latin". The replacement matters for keyed values such as "script=IsLatin".
  normalizeValue: (name, whole) =>
    whole.startsWith("Is") && javaClassSet.has(whole)
      ? whole
      : joinWithUnderscores(name.replace(/^Is/, "")),
  trimBody: false,
  supports: {
    isSyntaxBlock: false,
    implicitBlock: false,
    implicitScript: false,
  },
  properties: {
    category: createPropertyNameSet(categories),
    binary: javaClassSet,
    script: tableSet(names.javaScripts, (name) => name.toLowerCase()),
    // Java takes a block's name in any case, and without its blanks.
    block: tableSet(names.javaBlocks, squashName),
  },
};

/**
 * The table's block names include "Is", so `isSyntax` must stay off: with it on, "IsGreek" would
 * be looked up as "Greek" and not be found.
 */
const dotnet: UnicodePropertyConfig = {
  normalizeValue: asWritten,
  supports: { keyedFormat: false, isSyntax: false, inSyntax: false },
  properties: {
    category: createPropertyNameSet(categories),
    block: tableSet(dotnetBlocks),
  },
};

/**
 * Shares the general categories, but adds "Any" and leaves out "Cn".
 */
const golang: UnicodePropertyConfig = {
  supports: { keyedFormat: false, isSyntax: false, inSyntax: false },
  properties: {
    category: createPropertyNameSet(["Any", ...categories.filter((name) => name !== "Cn")]),
    script: tableSet(names.golangScripts),
  },
};

const rustScripts = tableSet(names.rustScripts);
/**
 * "Is" remains allowed in front of a name, but only in that case, because the prefix is tested
 * before the name is squashed.
 */
const rust: UnicodePropertyConfig = {
  normalizeKey: squashName,
  normalizeValue: squashName,
  delimiter: "both",
  allowBinaryKeyedValueFallback: false,
  supports: { inSyntax: false },
  properties: {
    category: tableSet(names.rustCategories),
    binary: tableSet(names.rustBinaryProperties),
    script: rustScripts,
    "script-extension": rustScripts,
  },
};

/**
 * Only bare names, tried as a category and then as a class; the normalizer that fits both sets
 * comes with them from the same module.
 */
const posix: UnicodePropertyConfig = {
  normalizeValue: normalizePosixPropertyName,
  supports: {
    keyedFormat: false,
    isSyntax: false,
    inSyntax: false,
    implicitBlock: false,
    implicitBidiClass: false,
    implicitScript: false,
  },
  properties: { category: posixCategorySet, binary: posixClassSet },
};

/**
 * The record type demands an entry for every flavour but Python, so a new flavour does not compile
 * until it has one.
 */
const configs: Record<Exclude<RegexFlavor, "python">, UnicodePropertyConfig> = {
  pcre,
  pcre2,
  javascript,
  golang,
  java,
  dotnet,
  rust,
  posix_ere: posix,
  posix_bre: posix,
};

/** Says how the state's flavour writes Unicode properties; Python has none and raises an error. */
export function getUnicodePropertyConfig(state: StateView): UnicodePropertyConfig {
  const { flavor } = state.env;
  // Also narrows the type, so that the lookup in `configs` below is allowed.
  if (flavor === "python") throw new Error("Python does not support Unicode property syntax");
  // Reads the flags in force in this state, so the result should not be kept for a state with
  // other flags.
  const hasStringProperties = flavor === "javascript" && state.flags.current.includes("v");
  return hasStringProperties ? javascriptSets : configs[flavor];
}
