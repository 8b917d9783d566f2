import type { RegexFlavor } from "@sievelab/regex-parser";

/** Strings of source code that follow each other and make up one text. */
interface StringLiterals {
  /** What the program makes of them. */
  text: string;
  /** What ends the last one: quotes, and number signs behind them. */
  quote: string;
  /** Nothing but code looks like this: a letter before the quote, doubled backslashes, several strings. */
  isCode: boolean;
  /** Where they end in the source. */
  end: number;
}

interface StringKind {
  /** From a prefix to the last quote, with the groups `quote` and `inside`. */
  form: RegExp;
  /** Gives the text that its inside stands for; the inside itself when absent. */
  decode?: (inside: string, reading: StringReading) => string;
  isCode?: boolean;
  /** The flavours in whose languages it is written; all when absent. */
  flavors?: readonly RegexFlavor[];
  isAutoIt?: boolean;
}

export interface StringReading {
  flavor: RegexFlavor;
  /** In free-spacing mode an escaped line end closes a comment, so it becomes a real one. */
  isFreeSpacing: boolean;
  /** Within a call, strings are joined also without a sign or a line end between them. */
  isCall: boolean;
  /** AutoIt knows no backslashes, and writes a quote twice. */
  isAutoIt: boolean;
}

const withoutUnicodeEscape: readonly RegexFlavor[] = ["pcre", "pcre2", "golang"];
const posix: readonly RegexFlavor[] = ["posix_ere", "posix_bre"];

/**
 * Only what a pattern reads otherwise is replaced: \n and \x41 mean the same there as in a string, and
 * most languages leave \d as it is.
 */
function unescapeBackslashes(inside: string, { flavor, isFreeSpacing }: StringReading): string {
  // Perl and PHP have a backslash before signs of variables too, where one of a pattern is doubled.
  const quoted = inside.includes("\\\\") ? /[\\"'`$@#]/ : /["'`]/;
  return inside.replace(
    /\\(?:u\{([\da-f]+)\}|u([\da-f]{4})|(.))/gis,
    (written, braced?: string, plain?: string, sign = "") => {
      if (isFreeSpacing && sign === "n") return "\n";
      if (sign) return quoted.test(sign) ? sign : written;
      if (withoutUnicodeEscape.includes(flavor)) return `\\x{${braced ?? plain}}`;
      return written;
    },
  );
}

/** How languages write strings. The first form that fits holds, so the longer quotes stand first. */
const stringKinds: readonly StringKind[] = [
  // C++, then Rust and Swift, then C#.
  {
    form: /(?:u8|[uUL])?R"(?<tag>[^()\\\s]{0,16})\((?<inside>.*?)\)\k<tag>(?<quote>")/sy,
    isCode: true,
  },
  { form: /b?r?(?<tag>#+)"(?<inside>.*?)(?<quote>"\k<tag>)/sy, isCode: true },
  {
    form: /\$?@(?<quote>")(?<inside>(?:[^"]|"")*)"/y,
    decode: (inside) => inside.replaceAll('""', '"'),
    isCode: true,
  },
  {
    form: /(?<quote>["'])(?<inside>(?:(?!\k<quote>).|\k<quote>\k<quote>)*)\k<quote>/sy,
    decode: (inside) => inside.replace(/(["'])\1/g, "$1"),
    isAutoIt: true,
  },
  { form: /(?<quote>"{3,})(?<inside>[^"].*?)\k<quote>(?!")/sy, flavors: ["dotnet"] },
  { form: /r(?<quote>")(?<inside>[^"]*)"/y, flavors: ["rust"], isCode: true },
  // Python's raw strings keep the backslash before a quote.
  {
    form: /(?:[rR][bBfF]?|[bBfF][rR])(?<quote>"""|'''|["'])(?<inside>(?:\\.|(?!\k<quote>)[^\\])*)\k<quote>/sy,
    isCode: true,
  },
  {
    form: /(?<quote>"""|''')(?<inside>(?:\\.|(?!\k<quote>)[^\\])+)\k<quote>/sy,
    decode: unescapeBackslashes,
  },
  { form: /String\.raw(?<quote>`)(?<inside>(?:\\.|[^`\\])*)`/sy, isCode: true },
  {
    form: /(?<quote>`)(?<inside>(?:\\.|[^`\\])*)`/sy,
    decode: unescapeBackslashes,
    flavors: ["javascript"],
  },
  { form: /(?<quote>`)(?<inside>[^`]*)`/y, flavors: ["golang"] },
  // In a shell, a quote within single quotes stands outside them.
  {
    form: /(?<quote>')(?<inside>(?:[^']|'\\'')*)'/y,
    decode: (inside) => inside.replaceAll("'\\''", "'"),
    flavors: posix,
  },
  {
    form: /(?<quote>")(?<inside>(?:\\.|[^"\\])*)"/sy,
    decode: (inside) => inside.replace(/\\([\\"`$])/g, "$1"),
    flavors: posix,
  },
  {
    form: /[buUfFL]?(?<quote>["'])(?<inside>(?:\\.|(?!\k<quote>)[^\\])*)\k<quote>/sy,
    decode: unescapeBackslashes,
  },
];

// Blanks, comments and continued lines, with a sign among them.
const joint = /(?:\s|\\\n|\/\/.*|#.*)*(?:[+.&](?:\s|\/\/.*|#.*)*)?/y;

/** Reads the string that begins at a place, and those that its program joins to it. */
export function readStringLiterals(
  source: string,
  start: number,
  reading: StringReading,
): StringLiterals | null {
  const first = readStringLiteral(source, start, reading);
  if (!first) return null;
  joint.lastIndex = first.end;
  const [between = ""] = joint.exec(source) ?? [];
  // "a" "b" can be a pattern for two words in quotes.
  if (!reading.isCall && !/\n|\s[+.&]\s/.test(between)) return first;
  const rest = readStringLiterals(source, first.end + between.length, reading);
  return rest ? { ...rest, text: first.text + rest.text, isCode: true } : first;
}

function readStringLiteral(
  source: string,
  start: number,
  reading: StringReading,
): StringLiterals | null {
  for (const { form, decode, isCode = false, flavors, isAutoIt = false } of stringKinds) {
    if (isAutoIt !== reading.isAutoIt) continue;
    if (flavors && !flavors.includes(reading.flavor)) continue;
    form.lastIndex = start;
    const { quote, inside } = form.exec(source)?.groups ?? {};
    if (quote === undefined || inside === undefined) continue;
    return {
      text: decode ? decode(inside, reading) : inside,
      quote,
      isCode: isCode || (decode === unescapeBackslashes && inside.includes("\\\\")),
      end: form.lastIndex,
    };
  }
  return null;
}
