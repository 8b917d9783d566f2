import { getFlavorInfo, normalizeDelimiter, normalizeFlags } from "../../../engines/index.ts";
import type { PatternSource } from "../code-language.ts";
import { escapeDelimiter, quoteJson } from "./quote-text.ts";

/** A target's option for each flag letter; what a target lacks is left out of the program. */
const flagOptions = {
  autoit: { i: "i", m: "m", s: "s", x: "x", U: "U", J: "J", X: "X" },
  csharp: {
    i: "RegexOptions.IgnoreCase",
    m: "RegexOptions.Multiline",
    s: "RegexOptions.Singleline",
    x: "RegexOptions.IgnorePatternWhitespace",
    n: "RegexOptions.ExplicitCapture",
    u: "RegexOptions.CultureInvariant",
    R: "RegexOptions.RightToLeft",
    N: "RegexOptions.NonBacktracking",
  },
  grep: { i: "-i" },
  java: {
    i: "Pattern.CASE_INSENSITIVE",
    m: "Pattern.MULTILINE",
    s: "Pattern.DOTALL",
    x: "Pattern.COMMENTS",
    u: "Pattern.UNICODE_CASE",
    U: "Pattern.UNICODE_CHARACTER_CLASS",
    d: "Pattern.UNIX_LINES",
  },
  perl: { i: "i", m: "m", s: "s", x: "x", u: "u", n: "n" },
  python: {
    i: "re.IGNORECASE",
    m: "re.MULTILINE",
    s: "re.DOTALL",
    x: "re.VERBOSE",
    a: "re.ASCII",
  },
  // Ruby's anchors always work on lines.
  ruby: { i: "Regexp::IGNORECASE", x: "Regexp::EXTENDED", s: "Regexp::MULTILINE" },
  sed: { g: "g", i: "i" },
  swift: {
    i: ".caseInsensitive",
    m: ".anchorsMatchLines",
    s: ".dotMatchesLineSeparators",
    x: ".allowCommentsAndWhitespace",
  },
} as const;

/** The target's options for the flags that it has, in the order of the letters. */
export function mapFlags(target: keyof typeof flagOptions, flags: string): string[] {
  const options = new Map<string, string>(Object.entries(flagOptions[target]));
  return [...flags].flatMap((flag) => options.get(flag) ?? []);
}

function normalizeWithoutGlobal(flavor: "golang" | "rust" | "pcre2" | "javascript", flags: string) {
  return normalizeFlags(flavor, flags).replaceAll("g", "");
}

/** JavaScript's flags without the one that asks for all matches. */
export function getJavaScriptTestFlags(flags: string): string {
  return normalizeWithoutGlobal("javascript", flags);
}

/** Puts the flags into the pattern itself, where the target has no options. */
export function prefixInlineFlags(
  flavor: "golang" | "rust",
  { regex, flags }: Pick<PatternSource, "regex" | "flags">,
): string {
  const letters = normalizeWithoutGlobal(flavor, flags);
  return letters ? `(?${letters})${regex}` : regex;
}

/** Whether some text is more than ASCII, so that it shows which characters an engine knows. */
export function leaveAscii(texts: readonly string[]): boolean {
  return texts.some((text) => /[^\0-\x7f]/.test(text));
}

/** The pattern between its delimiters, with its flags behind them. */
export function toPhpPattern({ regex, flags, delimiter }: PatternSource): string {
  const valid = normalizeDelimiter("pcre2", delimiter);
  return valid + escapeDelimiter(regex, valid) + valid + normalizeWithoutGlobal("pcre2", flags);
}

export function toAutoItPattern({ regex, flags }: PatternSource): string {
  const letters = mapFlags("autoit", flags).join("");
  return (flags.includes("u") ? "(*UTF)(*UCP)" : "") + (letters && `(?${letters})`) + regex;
}

/** C# patterns are held as the inside of a verbatim string, in which a quote stands twice. */
export function quoteDotnetPattern({ regex, flavor, delimiter }: PatternSource): string {
  const isVerbatim = getFlavorInfo(flavor).flavor === "dotnet" && delimiter === '"';
  return quoteJson(isVerbatim ? regex.replaceAll('""', '"') : regex);
}

export function isPosix({ flavor }: Pick<PatternSource, "flavor">): boolean {
  return flavor === "posix_ere" || flavor === "posix_bre";
}

/** The options with which Boost or the standard library reads the pattern, as one expression. */
export function getCppSyntaxOptions(library: "boost" | "std", source: PatternSource): string {
  const { flags, flavor } = source;
  const constants = `${library}::regex_constants`;
  const ownGrammar = library === "boost" ? "perl" : "ECMAScript";
  const posixGrammar = flavor === "posix_bre" ? "basic" : "extended";
  const options = [`${constants}::${isPosix(source) ? posixGrammar : ownGrammar}`];
  // Else [a-z] would take the letters that the program's locale sorts in between, such as é.
  if (library === "boost" && isPosix(source)) options[0] += ` & ~${constants}::collate`;
  if (flags.includes("i")) options.push(`${constants}::icase`);
  if (library === "std" && !isPosix(source) && flags.includes("m")) {
    options.push(`${constants}::multiline`);
  }
  if (library === "boost" && !isPosix(source)) {
    if (!flags.includes("m")) options.push(`${constants}::no_mod_m`);
    if (flags.includes("x")) options.push(`${constants}::mod_x`);
  }
  return options.join(" | ");
}

/** Boost takes these flags with each search, and not with the pattern. */
export function getBoostMatchFlags({
  flags,
  ...source
}: Pick<PatternSource, "flags" | "flavor">): string[] {
  const constants = "boost::regex_constants";
  return [
    `${constants}::match_default`,
    // It would also hold for lines that the pattern itself asks for by (?m).
    ...(isPosix(source) && !flags.includes("m") ? [`${constants}::match_single_line`] : []),
    ...(flags.includes("s") ? [] : [`${constants}::match_not_dot_newline`]),
  ];
}

/** Comments on the flags that Swift leaves out. */
export function getSwiftFlagNotes(flags: string): string[] {
  const unsupported = [...flags].filter((flag) => !"guimsx".includes(flag));
  return [
    ...(unsupported.length > 0
      ? [
          `// Swift does not support these regex flags: ${unsupported.join(", ")}. They are omitted.`,
        ]
      : []),
    ...(flags.includes("u")
      ? ["// Swift handles Unicode by default. The u flag is not needed."]
      : []),
  ];
}
