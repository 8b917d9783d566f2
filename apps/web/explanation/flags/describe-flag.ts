/*
 * Keeps a table of flag descriptions for each flavour and looks one up as a content that can be
 * rendered or turned into text. The descriptions are templates with values, translated only when
 * they are shown, so the tables can be built once when the module loads.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import {
  type ExplanationContent,
  type FlagContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";

/** A flag to be shown with its letter; `label` is what it does, alone. */
interface FlagDescription extends FlagContent {
  /**
   * The same content as in `content`, under a name of its own for callers that want the
   * description without the letter in front.
   */
  label: ExplanationContent;
}

const sample = (text: string) => syntaxContent(text, "sample");

/** What each flag does, by the letters that a pattern writes for it. */
type FlagTexts = Record<string, ExplanationContent>;

/**
 * Spread into the table of each flavour, so a change here shows in all of them. An entry written
 * after the spread would replace the common one.
 */
const common: FlagTexts = {
  g: message("Global: finds every match, not only the first"),
  m: message("Multiline: {1} and {2} match at every line", sample("^"), sample("$")),
  i: message("Insensitive: upper and lower case are the same"),
  s: message("Single line: the dot also matches line breaks"),
};

const x = message("Extended: ignores white space and comments");
const explicitCapture = message("No auto capture: only named groups capture");
const ungreedy = message("Ungreedy: quantifiers match as little as possible");
/**
 * The samples fill the placeholders by position: {1} is the first one after the template.
 */
const wideShorthands = message(
  "Unicode: {1}, {2} and {3} match beyond ASCII",
  sample("\\w"),
  sample("\\d"),
  sample("\\s"),
);

const pcreFamily: FlagTexts = {
  ...common,
  x,
  u: wideShorthands,
  U: ungreedy,
  D: message("Dollar end only: {1} matches only at the very end", sample("$")),
  A: message("Anchored: matches only where a search begins"),
  J: message("Duplicate names: groups may share a name"),
};

/**
 * The flavour comes first because a letter may change its meaning: `R` is right to left in dotnet
 * but CRLF in rust, and `u` is about case in java but about shorthands in python. Flags of two
 * letters are keys of their own, so `aD` has to be passed whole; cut up, it would give the texts
 * of `a` and `D`. The `Record` type makes a new flavour without a table a type error.
 */
const flagTexts: Record<RegexFlavor, FlagTexts> = {
  pcre: {
    ...pcreFamily,
    X: message("Extra: an escaped letter without a meaning is an error"),
  },
  pcre2: {
    ...pcreFamily,
    n: explicitCapture,
    r: message("Restricted: case never mixes ASCII and other letters"),
    xx: message("Extended more: also ignores blanks in character classes"),
    a: message("ASCII: shorthands and POSIX classes match only ASCII"),
    aD: message("ASCII digits: {1} matches only ASCII", sample("\\d")),
    aS: message("ASCII white space: {1} matches only ASCII", sample("\\s")),
    aW: message("ASCII words: {1} matches only ASCII", sample("\\w")),
    aP: message("ASCII POSIX: POSIX classes match only ASCII"),
    aT: message(
      "ASCII POSIX digits: {1} and {2} match only ASCII",
      sample("[:digit:]"),
      sample("[:xdigit:]"),
    ),
  },
  javascript: {
    ...common,
    u: message("Unicode: reads whole characters, knows properties"),
    d: message("Indices: tells where each group matched"),
    y: message("Sticky: matches only where the last match ended"),
    v: message("Unicode sets: like {1}, with operators in classes", syntaxContent("u")),
  },
  python: {
    ...common,
    x,
    u: wideShorthands,
    a: message(
      "ASCII: {1}, {2} and {3} match only ASCII",
      sample("\\w"),
      sample("\\d"),
      sample("\\s"),
    ),
  },
  golang: { ...common, U: ungreedy },
  java: {
    ...common,
    x,
    u: message("Unicode case: {1} works beyond ASCII", syntaxContent("i")),
    U: message("Unicode classes: shorthands match beyond ASCII"),
    d: message("Unix lines: only a line feed ends a line"),
  },
  dotnet: {
    ...common,
    x,
    n: explicitCapture,
    N: message("Non-backtracking: time grows only with the text"),
    R: message("Right to left: searches from the end to the start"),
  },
  rust: {
    ...common,
    x,
    U: ungreedy,
    u: wideShorthands,
    R: message("CRLF: a carriage return also ends a line"),
  },
  posix_ere: common,
  posix_bre: common,
};

/** Says what a flag does in a flavour; a flag that the flavour does not know names itself. */
export function describeFlag(flag: string, flavor: RegexFlavor, disabled = false): FlagDescription {
  // `?` in pcre2 has no entry, so its label is "?" and the flag shows as "? ?" instead of failing.
  const label = flagTexts[flavor][flag] ?? flag;
  // `value` stays a plain string, which the accessible name of a disabled flag is made from.
  return { type: "flag", prefix: flag, content: label, disabled, value: flag, label };
}
