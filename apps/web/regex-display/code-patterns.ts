import type { RegexFlavor } from "@sievelab/regex-parser";
import { getAvailableFlags, getDelimiterPair, getFlavorInfo } from "../engines/index.ts";
import { readStringLiterals } from "./string-literals.ts";
import { isPosix } from "./write-regex-literal.ts";

/** What was found in source code. */
export interface CodePattern {
  regex: string;
  /** A single character, or the quotes of a string. */
  delimiter: string;
  /** Then the pattern is as its engine gets it, else as it stands between the delimiters. */
  isString: boolean;
  /** Those that the code names. */
  flags: string;
  /** The present flags that stay, since the code has no word for them. */
  keepsFlags: "none" | "global" | "all";
  /** The replacement of a substitution. */
  substText?: string;
  /** What stood around it may have been part of the pattern. */
  isGuess: boolean;
}

const isPcre = (flavor: RegexFlavor) => flavor === "pcre" || flavor === "pcre2";

/** Up to a pattern's first quote: calls that take one, with the text to search before it or without. */
const callStart =
  /^[^"'`\\]*?(?:\bre\.\w+|\bPattern\.\w+|\.(?:matches|replaceAll|replaceFirst|split)|\bRegExp|\bregexp\.\w+|\b(?:Generated)?Regex(?:Builder)?(?:::new|\.\w+)?|\bpreg_\w+|\bregex(?:\s+\w+)?|\bRegexp\.\w+|\bNSRegularExpression|\bStringRegExp\w*)(?:\s|\\\n)*[({]\s*(?:[$\w.]+\s*[,:]\s*)?/;

/** The same for a variable that gets a string. */
const declarationStart =
  /^\s*(?:(?:export|private|public|static|final|readonly|pub|const)\s+)*(?:(?:const|let|var|my|our|auto|val|String|string|std::string|static|Local|Global)\s+[$\w]+|\$\w+|\w+(?=\s*:=))\s*(?::\s*[&'\w]+\s*)?:?=\s*/;

const shellStart = /^\s*(?:\$ )?(?:[ef]?grep|sed|rg)\s[^"'`\\]*/;

/** Where a pattern between slashes stands in code. */
const slashStart =
  /^[^"'`/\\]*?(?:\b(?:const|let|var|my)\s+[$\w]+\s*=|[=!]~|\.(?:match|matchAll|replace|replaceAll|search|split)\()\s*/;

/** The options by which languages name a flag. */
const optionNames: readonly [flag: string, names: RegExp][] = [
  ["i", /\b(?:IGNORECASE|CASE_INSENSITIVE|IgnoreCase|caseInsensitive|icase|re\.I)\b/],
  ["m", /\b(?:MULTILINE|Multiline|anchorsMatchLines|re\.M)\b/],
  ["s", /\b(?:DOTALL|Singleline|dotMatchesLineSeparators|re\.S)\b/],
  ["x", /\b(?:VERBOSE|COMMENTS|IgnorePatternWhitespace|allowCommentsAndWhitespace|re\.X)\b/],
];

const closingSigns: Record<string, string | undefined> = { "(": ")", "[": "]", "{": "}", "<": ">" };

/** Finds the one pattern that a piece of source code is about; null when it is none. */
export function readCodePattern(text: string, flavor: RegexFlavor): CodePattern | null {
  const signs = isPcre(flavor) ? getFlavorInfo(flavor).delimiters.join("") : "/";
  return (
    readDelimited(text, flavor, signs) ??
    readStringPattern(text, flavor) ??
    readSlashPattern(text, flavor)
  );
}

/** Reads /pattern/flags and s/pattern/replacement/flags, with any of the signs for the slash. */
function readDelimited(text: string, flavor: RegexFlavor, signs: string): CodePattern | null {
  const form = new RegExp(`^\\s*([sm]?)([${signs}])([^]+)\\2([a-zA-Z]*)\\s*$`);
  const [, prefix, delimiter = "", body = "", flags = ""] = form.exec(text) ?? [];
  if (prefix === undefined || !areAvailable(flags, flavor)) return null;
  const separator = findSubstitutionSeparator(body, delimiter);
  const found = { delimiter, flags, isString: false, keepsFlags: "none", isGuess: false } as const;
  if (prefix === "s") {
    if (separator === -1) return null;
    const substText = body.slice(separator + delimiter.length);
    return { ...found, regex: body.slice(0, separator), substText };
  }
  // %[^%]+% and /usr/lib/ are patterns themselves: between delimiters, theirs would have backslashes.
  const outsideClasses = delimiter === "/" ? body.replace(/\\.|\[(?:\\.|[^\]\\])*\]/gs, "") : body;
  const endsEarly = findSubstitutionSeparator(outsideClasses, delimiter) !== -1;
  if (endsEarly && flags === "") return null;
  const hasSlashes = isPcre(flavor) || flavor === "javascript";
  if (!hasSlashes && !(flags && /[\\^$*+?()[\]{}|]/.test(body))) return null;
  return { ...found, regex: body, isGuess: !hasSlashes || (delimiter !== "/" && flags === "") };
}

/** Reads a pattern that has its own place in the language, as in JavaScript, Perl and Ruby. */
function readSlashPattern(text: string, flavor: RegexFlavor): CodePattern | null {
  const [start] = slashStart.exec(text) ?? [];
  const literal = text.slice(start?.length).replace(/[;,)\s]+$/, "");
  const [prefix] = /^\s*(?:qr|%r)(?=[^\w\s])(?!\{[\d,]+\})/.exec(literal) ?? [];
  if (prefix !== undefined) return readBetweenSigns(literal.slice(prefix.length), flavor, true);
  return start === undefined ? null : readDelimited(literal, flavor, "/");
}

/** Reads a string of any language, alone or in a call. */
function readStringPattern(text: string, flavor: RegexFlavor): CodePattern | null {
  const [shell] = shellStart.exec(text) ?? [];
  const [start = ""] =
    (shell === undefined && (callStart.exec(text) ?? declarationStart.exec(text))) || [];
  const before = shell ?? (start || /^\s*/.exec(text)![0]);
  const isCall = before.trim() !== "";
  const options = optionNames.filter(([, names]) => names.test(text)).map(([flag]) => flag);
  const literals = readStringLiterals(text, before.length, {
    flavor: shell === undefined ? flavor : "posix_ere",
    isFreeSpacing: options.includes("x") || /["'`]\(\?\w*x|["'`]\w*x\w*\s*$/.test(text),
    isCall,
    isAutoIt: /\b(?:Local|Global|StringRegExp\w*)\b/.test(before),
  });
  if (!literals?.text) return null;
  const { text: regex, quote, isCode } = literals;
  const rest = text.slice(literals.end);
  const delimiter =
    getFlavorInfo(flavor).delimiters.find((each) => getDelimiterPair(flavor, each)[1] === quote) ??
    quote;
  const found = { regex, delimiter, isString: true, keepsFlags: "all", isGuess: true } as const;

  const inner = shell?.includes("sed")
    ? readSedCommand(regex)
    : readBetweenSigns(regex, flavor, /\bpreg_/.test(before));
  if (inner) return inner;
  if (isCall) {
    const [, letters] = (/RegExp/.test(before) && /^\s*,\s*["'`](\w*)["'`]/.exec(rest)) || [];
    if (letters === undefined) return { ...found, flags: options.join("") };
    return { ...found, flags: letters, keepsFlags: "none" };
  }
  const [, flags] = /^([a-zA-Z]*)[\s;,)]*$/.exec(rest) ?? [];
  if (flags === undefined || !areAvailable(flags, flavor)) return null;
  if (flags) return { ...found, flags, keepsFlags: "none", isGuess: false };
  // PHP's strings hold the delimiters too, so that mere quotes there belong to the pattern.
  const isOwnQuote =
    quote !== "'" ||
    isPosix(flavor) ||
    delimiter !== quote ||
    getFlavorInfo(flavor).delimiters.includes("'");
  if (!isCode && (isPcre(flavor) || !isOwnQuote)) return null;
  return { ...found, flags, isGuess: !isCode };
}

/** Reads a pattern between nearly any signs or between brackets, as strings of PHP hold it. */
function readBetweenSigns(
  text: string,
  flavor: RegexFlavor,
  isCertain: boolean,
): CodePattern | null {
  if (!isCertain && !isPcre(flavor)) return null;
  const delimiter = text.trimStart()[0] ?? "";
  const closing = closingSigns[delimiter] ?? delimiter;
  const end = text.lastIndexOf(closing);
  const regex = text.slice(text.indexOf(delimiter) + 1, end);
  const letters = text.slice(end + 1).trim();
  if (/[\w\s\\]/.test(delimiter) || !regex || !/^[a-zA-Z]*$/.test(letters)) return null;
  const isOwn = getFlavorInfo(flavor).delimiters.includes(delimiter);
  if (!isCertain && !(isOwn && areAvailable(letters, flavor))) return null;
  const flags = [...letters].filter((flag) => getAvailableFlags(flavor).has(flag)).join("");
  return { regex, delimiter, flags, isString: !isOwn, keepsFlags: "global", isGuess: isCertain };
}

/** Reads the pattern of a command that substitutes, or of one for the lines with a match. */
function readSedCommand(text: string): CodePattern | null {
  const form = /^(?:[\d$]+,?)?(s?)([^\w\s\\])((?:\\.|(?!\2).)+)\2(?:((?:\\.|(?!\2).)*)\2)?\w*$/s;
  const [, prefix, delimiter = "", regex = "", substText] = form.exec(text) ?? [];
  if (prefix === undefined || (prefix === "s") !== (substText !== undefined)) return null;
  const flags = /\w*$/.exec(text)![0].replace(/[^gi]/gi, "").toLowerCase();
  return { regex, delimiter, flags, substText, isString: true, keepsFlags: "all", isGuess: true };
}

const areAvailable = (flags: string, flavor: RegexFlavor) =>
  [...flags].every((flag) => getAvailableFlags(flavor).has(flag));

/** Where the pattern of a substitution ends: at the last delimiter that no backslash escapes. */
function findSubstitutionSeparator(body: string, delimiter: string): number {
  let index = body.lastIndexOf(delimiter);
  while (index > 0 && isEscaped(body, index)) index = body.lastIndexOf(delimiter, index - 1);
  return index;
}

function isEscaped(text: string, index: number): boolean {
  let start = index;
  while (text[start - 1] === "\\") start--;
  return (index - start) % 2 === 1;
}
