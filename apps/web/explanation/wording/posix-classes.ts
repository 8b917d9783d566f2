/*
 * Turns named character classes into explanation text, with a separate vocabulary for the POSIX
 * flavours. Bracketed classes such as `[:alpha:]` enter through `explainPosixClass`, which handles
 * negation and letter case around the wording that `describePosixClass` picks by flavour and
 * Unicode mode. The two other exported functions serve the explanations of `\p{…}` and return null
 * for a name they don't know, so that the caller can try something else. This module and
 * `unicode-properties.ts` import each other, which works because each calls the other's functions
 * only from inside functions, not while loading.
 */
import type { TokenOf } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import {
  type ExplanationContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";
import { sample } from "./details.ts";
import { ignoresCase, withFoldedCase } from "./letter-case.ts";
import { describeGeneralCategory } from "./unicode-properties.ts";

type PosixClassToken = TokenOf<"posix-class">;

/** What the classes of the POSIX flavours hold. */
const unicodeClassTexts: readonly [names: string, text: TextKey][] = [
  ["alnum", "a Unicode letter or decimal digit"],
  ["alpha", "a Unicode letter"],
  ["any", "any Unicode code point"],
  ["ascii", "an ASCII character"],
  ["assigned", "an assigned Unicode code point"],
  ["blank", "a Unicode blank character"],
  ["cntrl", "a Unicode control or format character, or a line or paragraph separator"],
  ["d digit", "a Unicode decimal digit"],
  ["graph", "a Unicode printing character, excluding separators"],
  ["h", "a Unicode horizontal whitespace character"],
  ["l lower", "a Unicode lowercase letter"],
  ["print", "a Unicode printing character, including separators"],
  ["punct", "a Unicode punctuation character"],
  ["s space", "a Unicode whitespace character"],
  ["u upper", "a Unicode uppercase letter"],
  ["unicode", "a Unicode character above code point 255"],
  ["v", "a Unicode vertical whitespace character"],
  ["w word", "a Unicode letter, decimal digit, nonspacing mark, or underscore"],
  ["xdigit", "a Unicode decimal digit or a character ICU recognizes as a hexadecimal digit"],
];

/**
 * Each alias becomes its own key: "d digit" yields both `d` and `digit` with the same text. The
 * keys must be lowercase, since lookups fold the name first.
 */
const unicodeTextByClass = new Map(
  unicodeClassTexts.flatMap(([names, text]) =>
    names.split(" ").map((name) => [name, text] as const),
  ),
);

/** What a name stands for in the POSIX flavours; null for one that is not common. */
export function describePosixUnicodeClass(name: string): ExplanationContent {
  // This table takes precedence over the general categories, so `punct` reads "a Unicode
  // punctuation character" and not the shorter text kept there. A name such as `Lu` is missing
  // here and gets its text from `describeGeneralCategory`.
  const text = unicodeTextByClass.get(name.toLowerCase());
  return text ? message(text) : describeGeneralCategory(name);
}

/**
 * The `{1}` in each text is filled with one of the two equivalents. An entry without `unicode` has
 * no equivalent to show in Unicode mode.
 */
interface ClassText {
  text: TextKey;
  /** Another way to write it, where the class holds only ASCII. */
  ascii: string;
  /** The same where it holds more. */
  unicode?: string;
}

/** What the classes hold elsewhere. */
const classTexts: Partial<Record<string, ClassText>> = {
  alnum: { text: "an alphanumeric character {1}", ascii: "[a-zA-Z0-9]", unicode: "\\p{Xan}" },
  word: { text: "a word character {1}", ascii: "[A-Za-z0-9_]", unicode: "\\p{Xwd}" },
  alpha: { text: "an alphabetic character {1}", ascii: "[a-zA-Z]", unicode: "\\p{L}" },
  blank: {
    text: "a whitespace character, excluding line breaks {1}",
    ascii: "[ \\t]",
    unicode: "\\h",
  },
  cntrl: { text: "a control character {1}", ascii: "[\\x00-\\x1F\\x7F]", unicode: "\\p{Cc}" },
  digit: { text: "a digit {1}", ascii: "[0-9]", unicode: "\\p{Nd}" },
  graph: { text: "a printing character, excluding spaces {1}", ascii: "[\\x21-\\x7E]" },
  lower: { text: "a lowercase letter {1}", ascii: "[a-z]", unicode: "\\p{Ll}" },
  print: { text: "a printing character, including spaces {1}", ascii: "[\\x20-\\x7E]" },
  punct: {
    text: "a punctuation character {1}",
    ascii: "[!\"#$%&'()*+,\\-./:;<=>?@\\[\\\\\\]^_`{|}~]",
  },
  upper: { text: "an uppercase letter {1}", ascii: "[A-Z]", unicode: "\\p{Lu}" },
  xdigit: { text: "a hexadecimal digit {1}", ascii: "[A-Fa-f0-9]", unicode: "[A-Fa-f0-9]" },
  space: {
    text: "a whitespace character, including a line break {1}",
    ascii: "[ \\t\\r\\n\\x0B\\f]",
    unicode: "\\p{Xps}",
  },
};

/** What `\p{Alpha}` and its like stand for in Java; null for what is no such class. */
export function describeJavaClass(name: string, matchesUnicode: boolean): ExplanationContent {
  const entry = classTexts[name.toLowerCase()];
  // The `unicode` equivalents are no use here, as they include PCRE syntax such as `\p{Xan}` that
  // Java doesn't have. With Unicode matching the placeholder therefore gets null; without it,
  // `Alpha` shows `[a-zA-Z]`.
  return entry ? message(entry.text, matchesUnicode ? null : sample(entry.ascii)) : null;
}

/** Explains a named class such as `[:alpha:]`. */
export function explainPosixClass(token: PosixClassToken): ExplanationContent {
  const { string, posixClass, negated, matchesUnicode, stateData } = token;
  // A negated class is told by its positive form: `[:^alpha:]` becomes "any character not matched
  // by `[:alpha:]`". This returns before any case folding.
  if (negated) {
    return message("any character not matched by {1}", sample(string.replace("[:^", "[:")));
  }
  const text = describePosixClass(token);
  const isOfOneCase = /^(?:u|l|upper|lower)$/i.test(posixClass);
  // In PCRE2 with Unicode matching, `upper` and `lower` keep the plain text, even under flag "i";
  // elsewhere the text passes through `withFoldedCase`.
  const keepsCase = stateData.env.flavor === "pcre2" && matchesUnicode;
  return isOfOneCase && !keepsCase ? withFoldedCase(token, text) : text;
}

function describePosixClass(token: PosixClassToken): ExplanationContent {
  const { string, posixClass, matchesUnicode, stateData } = token;
  const { flavor } = stateData.env;
  // The POSIX flavours finish here for every name, so an unfamiliar class gets the generic wording
  // and never reaches the error below.
  if (flavor === "posix_ere" || flavor === "posix_bre") {
    return (
      describePosixUnicodeClass(posixClass) ??
      message("characters in the Unicode class {1}", syntaxContent(posixClass))
    );
  }
  // `classTexts` has no entry for `ascii`, so this has to come before the lookup, which would
  // throw.
  if (posixClass === "ascii") {
    const [ascii, first, last] = ["ASCII", "0", "127"].map((word) => syntaxContent(word));
    return message("a character with {1} value {2} through {3}", ascii, first, last);
  }
  // The `punct` entry has no Unicode equivalent, so this mode gets a text of its own.
  if (matchesUnicode && posixClass === "punct") {
    return message("a Unicode punctuation character or a Latin-1 symbol");
  }
  if (matchesUnicode && posixClass === "xdigit" && flavor === "pcre2") {
    return message("an ASCII or fullwidth hexadecimal digit");
  }
  // With flag "i" the property that is like such a class otherwise matches something else.
  if (matchesUnicode && ignoresCase(token)) {
    // These texts have no placeholder, so `[:upper:]` under flag "i" isn't equated with `\p{Lu}`.
    // The caller may still fold the result.
    if (posixClass === "upper") return message("an uppercase letter");
    if (posixClass === "lower") return message("a lowercase letter");
  }
  const entry = classTexts[posixClass];
  // The lookup is case-sensitive and expects a name from the table; a class newly accepted by the
  // parser needs an entry there or a branch above.
  if (!entry) throw new Error(`Unknown posix class '${string}': '${posixClass}'`);
  // The older PCRE knows only ASCII control characters.
  const isUnicode = matchesUnicode && !(flavor === "pcre" && posixClass === "cntrl");
  // For `digit` this gives `\p{Nd}` in Unicode mode and `[0-9]` otherwise. For `graph` or `print`
  // in Unicode mode it is undefined, which is then passed on without making a sample.
  const equivalent = isUnicode ? entry.unicode : entry.ascii;
  return message(entry.text, equivalent && sample(equivalent));
}
