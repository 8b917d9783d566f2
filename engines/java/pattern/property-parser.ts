/*
 * Resolves `\p` and `\P` escapes to sets of code points. `readProperty` deals with negation and
 * `readPropertyName` with the spelling, which decides whether a block, a script or a property is
 * looked up. Property lookups end in `setUnderFlags`, where case flags widen the set and the
 * reader learns whether it is a wide one. An unknown name travels back as undefined until it
 * becomes a `PatternError`.
 */
import { type CharSet, complement, union } from "../unicode/char-set.ts";
import { blockSet, knownPropertySet, propertySet, scriptSet } from "../unicode/properties.ts";
import { Flag } from "./flags.ts";
import type { PatternReader } from "./pattern-reader.ts";

/** Binary properties by their names in upper case, as `\p{Is…}` takes them. */
const BINARY_PROPERTIES: ReadonlyMap<string, string> = new Map(
  [
    "Alnum",
    "Alpha",
    "Alphabetic",
    "Assigned",
    "Blank",
    "Cntrl",
    "Control",
    "Digit",
    "Graph",
    "Hex_Digit",
    "Ideographic",
    "Join_Control",
    "Letter",
    "Lower",
    "Lowercase",
    "Noncharacter_Code_Point",
    "Print",
    "Punct",
    "Punctuation",
    "Space",
    "Titlecase",
    "Upper",
    "Uppercase",
    "White_Space",
    "Word",
    "XDigit",
  ].flatMap((name) => [
    [name.toUpperCase(), `Is${name}`],
    [name.toUpperCase().replaceAll("_", ""), `Is${name}`],
  ]),
);

/** With the flag UNICODE_CHARACTER_CLASS these names have their Unicode meaning. */
const POSIX_NAMES = new Set(
  "Alpha Lower Upper Space Alnum Digit Punct Graph Print Blank Cntrl XDigit".split(" "),
);

/** What a property that tells cases apart means when case does not matter: a union of these properties. */
const CASELESS: ReadonlyMap<string, readonly string[]> = new Map([
  ...["Lu", "Ll", "Lt"].map((name): [string, string[]] => [name, ["LC"]]),
  ...["Lower", "Upper"].map((name): [string, string[]] => [name, ["Alpha"]]),
  ...[
    "IsLower",
    "IsLowercase",
    "IsUpper",
    "IsUppercase",
    "IsTitlecase",
    "javaLowerCase",
    "javaUpperCase",
    "javaTitleCase",
  ].map((name): [string, string[]] => [name, ["IsLower", "IsUpper", "Lt"]]),
]);

/** Reads what stands behind the backslash of `\p{name}` or `\P{name}`. */
export function readProperty(reader: PatternReader): CharSet {
  // The reader stands on the letter itself, and 0x50 is `P`.
  const isNegated = reader.at(0) === 0x50;
  reader.move(1);
  const set = readPropertyName(reader);
  if (!isNegated) return set;
  // A complement counts as wide whatever the set inside it was.
  reader.hasWideSet = true;
  return complement(set);
}

function readPropertyName(reader: PatternReader): CharSet {
  // Without a brace the name is one code point long, so `\pLu` is the property `L` followed by a
  // literal `u`.
  if (reader.peek() !== 0x7b) {
    const letter = String.fromCodePoint(reader.take());
    return generalProperty(letter, reader) ?? unknownName(letter, reader);
  }
  // With COMMENTS this skips blanks behind the brace, but the loop below does not: `\p{ Lu }`
  // gives the name `Lu` with a blank at its end.
  reader.next();
  let name = "";
  for (; reader.at(0) !== 0x7d; reader.move(1)) {
    // Needed to end the loop, since `at` gives 0 beyond the end and so no closing brace would ever
    // come.
    if (reader.atEnd) throw reader.errorAhead("Unclosed character family");
    name += String.fromCodePoint(reader.at(0));
  }
  reader.move(1);
  if (name === "") throw reader.error("Empty character family");

  // An `=` takes precedence over the prefixes `In` and `Is`. The first one splits the name; the
  // key is compared in lower case, while the value is passed on as written.
  const equals = name.indexOf("=");
  if (equals >= 0) {
    const key = name.slice(0, equals).toLowerCase();
    const value = name.slice(equals + 1);
    const set = keyedProperty(key, value, reader);
    if (set) return set;
    throw reader.error(`Unknown Unicode property {name=<${key}>, value=<${value}>}`);
  }
  reader.hasWideSet ||= name.startsWith("In");
  // With `Is` the order matters: `IsAlpha` is found as a binary property before the plain `Alpha`
  // is tried, and scripts come last.
  const set = name.startsWith("In")
    ? blockSet(name.slice(2))
    : name.startsWith("Is")
      ? (binaryProperty(name.slice(2), reader) ??
        generalProperty(name.slice(2), reader) ??
        scriptSet(name.slice(2)))
      : generalProperty(name, reader);
  return set ?? unknownName(name, reader);
}

function unknownName(name: string, reader: PatternReader): never {
  throw reader.error(`Unknown character property name {${name}}`);
}

/**
 * An unknown key and an unknown value both give undefined, and the caller reports them with the
 * same message.
 */
function keyedProperty(key: string, value: string, reader: PatternReader): CharSet | undefined {
  switch (key) {
    case "sc":
    case "script":
      return scriptSet(value);
    case "blk":
    case "block":
      return blockSet(value);
    case "gc":
    case "general_category":
      return generalProperty(value, reader);
    default:
      return undefined;
  }
}

/**
 * Upper and lower case do not matter here, nor does leaving out all underscores: `white_space` and
 * `WhiteSpace` both lead to `IsWhite_Space`.
 */
function binaryProperty(name: string, reader: PatternReader): CharSet | undefined {
  const property = BINARY_PROPERTIES.get(name.toUpperCase());
  return property === undefined ? undefined : setUnderFlags(property, reader);
}

function generalProperty(name: string, reader: PatternReader): CharSet | undefined {
  // Keeps `gc=IsAlpha` and `IsIsAlpha` from reaching the `Is` names that are used internally.
  if (name.startsWith("Is")) return undefined;
  const isUnicode = reader.has(Flag.UNICODE_CHARACTER_CLASS) && POSIX_NAMES.has(name);
  return setUnderFlags(isUnicode ? `Is${name}` : name, reader);
}

function setUnderFlags(property: string, reader: PatternReader): CharSet | undefined {
  // Tested on the final name, so `Alpha` is not wide but `IsAlpha` is. The mark is set even if the
  // lookup then fails, so a script found through `Is` has already been marked.
  if (!POSIX_NAMES.has(property) && property !== "ASCII" && property !== "L1") {
    reader.hasWideSet = true;
  }
  const caseless = reader.has(Flag.CASE_INSENSITIVE) ? CASELESS.get(property) : undefined;
  // The lists in `CASELESS` are not empty, which `reduce` without a start value relies on. `Lu`
  // becomes `LC`, and `IsUpper` the union of three sets.
  return caseless ? caseless.map(knownPropertySet).reduce(union) : propertySet(property);
}
