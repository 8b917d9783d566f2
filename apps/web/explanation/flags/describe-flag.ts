import type { RegexFlavor } from "@sievelab/regex-parser";
import {
  type ExplanationContent,
  type FlagContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";

/** A flag to be shown with its letter; `label` is what it does, alone. */
export interface FlagDescription extends FlagContent {
  label: ExplanationContent;
}

const sample = (text: string) => syntaxContent(text, "sample");

/** Flags by the letters that a pattern writes for them. */
type FlagTexts = Record<string, ExplanationContent>;

const common: FlagTexts = {
  g: message("Global: finds every match, not only the first"),
  m: message(
    "Multiline: {1} and {2} match at the start and end of every line",
    sample("^"),
    sample("$"),
  ),
  i: message("Insensitive: ignores the difference between upper and lower case"),
  s: message("Single line: the dot also matches line breaks"),
};

const x = message("Extended: ignores white space and comments in the pattern");
const explicitCapture = message("No auto capture: only named groups capture");
const ungreedy = message(
  "Ungreedy: quantifiers match as little as possible, and as much as possible with {1}",
  sample("?"),
);

const pcreFamily: FlagTexts = {
  ...common,
  x,
  u: message(
    "Unicode: reads whole characters, and {1}, {2} and {3} match beyond ASCII",
    sample("\\w"),
    sample("\\d"),
    sample("\\s"),
  ),
  U: ungreedy,
  D: message("Dollar end only: {1} matches only at the very end of the text", sample("$")),
  A: message("Anchored: matches only at the start of the text or right after the match before"),
  J: message("Duplicate names: several groups may have the same name"),
};

const flagTexts: Record<RegexFlavor, FlagTexts> = {
  pcre: {
    ...pcreFamily,
    X: message("Extra: a backslash before a letter without a special meaning is an error"),
  },
  pcre2: {
    ...pcreFamily,
    n: explicitCapture,
    r: message("Restricted: ignoring case never takes an ASCII letter for one beyond ASCII"),
    xx: message("Extended more: also ignores spaces and tabs in character classes"),
    a: message("ASCII: shorthands and POSIX classes match only ASCII characters"),
    aD: message("ASCII digits: {1} matches only ASCII digits", sample("\\d")),
    aS: message("ASCII white space: {1} matches only ASCII white space", sample("\\s")),
    aW: message("ASCII words: {1} matches only ASCII characters", sample("\\w")),
    aP: message("ASCII POSIX classes: they match only ASCII characters"),
    aT: message(
      "ASCII POSIX digits: {1} and {2} match only ASCII digits",
      sample("[:digit:]"),
      sample("[:xdigit:]"),
    ),
  },
  javascript: {
    ...common,
    u: message("Unicode: reads pattern and text by whole characters and knows Unicode properties"),
    d: message("Indices: tells where each group matched"),
    y: message("Sticky: each match must begin where the one before ended"),
    v: message("Unicode sets: Unicode mode with set operations and strings in character classes"),
  },
  python: {
    ...common,
    x,
    u: message(
      "Unicode: {1}, {2} and {3} match beyond ASCII",
      sample("\\w"),
      sample("\\d"),
      sample("\\s"),
    ),
    a: message(
      "ASCII: {1}, {2} and {3} match only ASCII characters",
      sample("\\w"),
      sample("\\d"),
      sample("\\s"),
    ),
  },
  golang: { ...common, U: ungreedy },
  java: {
    ...common,
    x,
    u: message("Unicode case: ignoring case also covers letters beyond ASCII"),
    U: message("Unicode classes: shorthands and POSIX classes match beyond ASCII"),
    d: message("Unix lines: only a line feed ends a line"),
  },
  dotnet: {
    ...common,
    x,
    n: explicitCapture,
    N: message("Non-backtracking: the time grows only with the length of the text"),
    R: message("Right to left: searches from the end of the text to its start"),
  },
  rust: {
    ...common,
    x,
    U: ungreedy,
    u: message(
      "Unicode: {1}, {2}, {3} and the dot match whole characters beyond ASCII",
      sample("\\w"),
      sample("\\d"),
      sample("\\s"),
    ),
    R: message("CRLF: a carriage return with its line feed ends a line"),
  },
  posix_ere: common,
  posix_bre: common,
};

/** Says what a flag does in a flavour; a flag that the flavour does not know names itself. */
export function describeFlag(flag: string, flavor: RegexFlavor, disabled = false): FlagDescription {
  const label = flagTexts[flavor][flag] ?? flag;
  return { type: "flag", prefix: flag, content: label, disabled, value: flag, label };
}
