/*
 * Explains Unicode property escapes, preferring everyday words over the terms of the standard.
 * `explainUnicodeProperty` first asks `describeCommonName`, which looks the name up in tables that
 * depend on the flavour, and turns to `describeByKind` only if that gives null. The result may
 * then be adjusted for letter case and, in JavaScript, extended with a note on browser support.
 * The category texts are built once on loading and shared by all tokens, so the content must not
 * be changed in place. `posix-classes.ts` imports `describeGeneralCategory` from here while this
 * module imports its functions, so neither side may call the other during loading.
 */
import { getSlot, type TokenOf } from "@sievelab/regex-parser";
import {
  detailContent,
  type ExplanationContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";
import { sample } from "./details.ts";
import { withFoldedCase } from "./letter-case.ts";
import { describeJavaClass, describePosixUnicodeClass } from "./posix-classes.ts";

type UnicodePropertyToken = TokenOf<"unicode-property">;

/** What general categories and other common names stand for; the names without blanks. */
const categoryTexts: readonly [names: string, text: ExplanationContent][] = [
  ["any", message("any Unicode code point")],
  ["space whitespace wspace xps xsp", message("a Unicode whitespace character")],
  ["xan", message("a Unicode letter or number")],
  ["xwd", message("a Unicode word character")],
  ["xuc", message("a character that a universal character name can stand for in C")],
  ["ascii", message("an ASCII character {1}", sample("[\\x00-\\x7F]"))],
  ["assigned", message("any assigned Unicode code point")],
  ["letter l* l", message("any Unicode letter")],
  ["lowercaseletter ll", message("a lowercase letter")],
  ["uppercaseletter lu", message("an uppercase letter")],
  [
    "titlecaseletter titlecase lt",
    message(
      "a titlecase letter, such as a digraph encoded as one character with an uppercase first part",
    ),
  ],
  [
    "casedletter lc l&",
    message(
      "an uppercase, lowercase, or titlecase letter ({1}, {2}, or {3})",
      sample("Lu"),
      sample("Ll"),
      sample("Lt"),
    ),
  ],
  ["modifierletter lm", message("a modifier letter")],
  ["otherletter lo", message("another kind of letter, such as an ideograph or syllabic letter")],
  ["mark m* m combiningmark", message("a combining mark")],
  ["nonspacingmark mn", message("a nonspacing combining mark with zero advance width")],
  [
    "spacingmark spacingcombiningmark mc",
    message("a spacing combining mark with positive advance width"),
  ],
  ["enclosingmark me", message("an enclosing combining mark")],
  ["separator z* z", message("a space, line, or paragraph separator")],
  ["spaceseparator zs", message("a space separator with non-zero width")],
  ["lineseparator zl", message("a line separator character {1}", syntaxContent("U+2028"))],
  [
    "paragraphseparator zp",
    message("a paragraph separator character {1}", syntaxContent("U+2029")),
  ],
  ["symbol s* s", message("a mathematical, currency, modifier, or other symbol")],
  ["mathsymbol sm", message("a symbol used in mathematics")],
  ["currencysymbol sc", message("any currency sign")],
  ["modifiersymbol sk", message("a non-letterlike modifier symbol")],
  ["othersymbol so", message("a symbol that is not mathematical, currency, or modifier")],
  ["number n* n", message("a decimal digit, letterlike number, or other numeric character")],
  ["decimalnumber decimaldigitnumber nd digit", message("a decimal digit")],
  ["letternumber nl", message("a letterlike numeric character, such as a Roman numeral")],
  [
    "othernumber no",
    message("another kind of numeric character, such as a fraction or superscript"),
  ],
  ["punctuation p* p punct", message("a punctuation character")],
  ["dashpunctuation pd", message("a dash or hyphen punctuation mark")],
  ["openpunctuation ps", message("an opening punctuation mark, such as an opening bracket")],
  ["closepunctuation pe", message("a closing punctuation mark, such as a closing bracket")],
  ["initialpunctuation pi", message("an initial quotation mark")],
  ["finalpunctuation pf", message("a final quotation mark")],
  ["connectorpunctuation pc", message("a connecting punctuation mark, such as an underscore")],
  ["otherpunctuation po", message("another kind of punctuation mark")],
  ["other c* c", message("a control, format, surrogate, private-use, or unassigned code point")],
  [
    "control cc cntrl",
    message("a control code in {1} or {2}", sample("[\\x00-\\x1F]"), sample("[\\x7F-\\x9F]")),
  ],
  ["format cf", message("a format control character")],
  ["privateuse co", message("a private-use code point")],
  ["surrogate cs", message("a surrogate code point reserved for UTF-16 encoding")],
  ["unassigned notassigned cn", message("a reserved unassigned code point or a noncharacter")],
];

/**
 * Keys must be written as the lookup normalizes names: lowercase, without spaces, underscores or
 * hyphens. `Uppercase_Letter` becomes `uppercaseletter` and is found, while a key containing an
 * underscore never would be. The characters `*` and `&` are kept, which is why `l*` and `l&` are
 * keys of their own.
 */
const textByCategory = new Map(
  categoryTexts.flatMap(([names, text]) => names.split(" ").map((name) => [name, text] as const)),
);

/** What a common name stands for, in any case and with any blanks; null for other names. */
export const describeGeneralCategory = (name: string): ExplanationContent =>
  textByCategory.get(name.toLowerCase().replace(/[_\s-]+/g, "")) ?? null;

/** Explains `\p{…}` and `\P{…}`. */
export function explainUnicodeProperty(
  token: UnicodePropertyToken,
  full: boolean,
): ExplanationContent {
  const { flavor } = token.stateData.env;
  // A negated property is told by its positive form, whichever way it was negated: `\P{Lu}` and
  // `\p{^Lu}` both give "characters not matched by `\p{Lu}`".
  const text = token.negated
    ? message(
        "characters not matched by {1}",
        sample(token.string.replace("^", "").replace(/^\\P/, "\\p")),
      )
    : (describeCommonName(token) ?? describeByKind(token));
  // Folding is applied to the finished text, so it works alike for common names, the wording by
  // kind and negated properties.
  const shown = isFolded(token) ? withFoldedCase(token, text) : text;
  return flavor === "javascript" && full
    ? detailContent(shown, message("This construct may not be supported in all browsers"))
    : shown;
}

/**
 * This is tested against the name as written, so it allows for blanks itself. It accepts `Lu`,
 * `IsLowercase` and `Titlecase_Letter`, but not `LC` or `L&`, which cover several cases already.
 */
const oneCase = /^(?:L[ult]|(?:Is)?(?:upper|lower|title)(?:case)?(?:[_\s-]*letter)?)$/i;
/**
 * In contrast to the pattern above, this takes the single letters `u` and `l`, and no titlecase
 * names.
 */
const posixOneCase = /^(?:L?[ul]|upper|lower)$/i;

/** Whether the property holds letters of one case, which flag "i" turns into those of both. */
function isFolded({ kind, name, negated, stateData }: UnicodePropertyToken): boolean {
  const { env, flags } = stateData;
  // The name alone rules out most properties; the flavour rules below apply only to names of one
  // case.
  if (!(env.flavor === "posix_ere" ? posixOneCase : oneCase).test(name)) return false;
  // What a negated one leaves out is folded before; but with JavaScript's "u" after, so that nothing is left out.
  if (negated) return env.flavor === "javascript" && !flags.current.includes("v");
  // In PCRE2 only general categories count, so `\p{Lu}` does but a binary property with a matching
  // name doesn't. In the older PCRE none do, and in the remaining flavours the name is enough.
  return env.flavor === "pcre2" ? kind === "category" : env.flavor !== "pcre";
}

function describeCommonName(token: UnicodePropertyToken): ExplanationContent {
  const { name, stateData } = token;
  // A null from here isn't a failure; it sends the token on to the wording by kind.
  switch (stateData.env.flavor) {
    case "posix_ere":
      return describePosixUnicodeClass(name);
    // The "property" slot is tried before the name, and a Java class before a general category.
    // The order matters for names in both tables: `Punct` gets the Java text, which can show the
    // ASCII set.
    case "java":
      // `\p{Alpha}` is what others write as `[:alpha:]`; `\p{IsAlphabetic}` is a property.
      return (
        describeJavaClass(getSlot(token, "property") ?? name, stateData.unicode.matchingEnabled) ??
        describeGeneralCategory(name)
      );
    default:
      return describeGeneralCategory(name);
  }
}

function describeByKind({
  kind,
  name,
  string,
  matchesStrings,
  stateData,
}: UnicodePropertyToken): ExplanationContent {
  // The name is shown as the user wrote it, without the normalization used for lookups.
  const keyword = syntaxContent(name);
  switch (kind) {
    case "binary":
      return matchesStrings
        ? message("strings for which the {1} binary property is true", keyword)
        : message("characters for which the {1} binary property is true", keyword);
    // `IsGreek` is shown as `Greek`; names of blocks without the prefix stay as they are.
    case "block":
      // .NET writes "Is" before the name of a block.
      return message("characters in the {1} Unicode block", syntaxContent(name.replace(/^Is/, "")));
    case "category":
      return message("characters whose general category is {1}", keyword);
    // In PCRE2 `\p{Greek}` is therefore told by Script_Extensions, but `\p{sc=Greek}` by Script.
    // The test needs the whole source string, as the name alone doesn't show whether there was a
    // key.
    case "script":
      // PCRE2 takes a bare name, with no key in front, as that of an extended script.
      return stateData.env.flavor === "pcre2" && !/[=:]/.test(string)
        ? message("characters whose Script_Extensions property includes {1}", keyword)
        : message("characters whose Script property is {1}", keyword);
    case "script-extension":
      return message("characters whose Script_Extensions property includes {1}", keyword);
    case "bidi-class":
      return message("characters whose bidirectional class is {1}", keyword);
    // The whole escape is quoted here instead of the name, since no part of it could be
    // interpreted.
    case "unknown":
      return message("{1} is not a recognized Unicode property", sample(string));
  }
}
