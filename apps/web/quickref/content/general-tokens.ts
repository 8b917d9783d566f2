/*
 * Lists the tokens for single control characters, for characters given by name and for quoted
 * text. Flavors are mostly given by what is left out: `allBut("posix_bre")` stands for every
 * flavor except that one, so a flavor new to the parser's list would be included here without an
 * edit.
 */
import { allBut, type QuickrefEntry } from "./entry.ts";

/**
 * Tokens need the backslash itself, so they are raw. The test strings must not be: their `\n` and
 * `\t` have to become a real line break and a real tab.
 */
const { raw } = String;

/**
 * Keywords of a control character hold its code in the forms people type. For the newline these
 * are 10, U+000A, u000a and ^J, as J is the tenth letter; a new entry needs the same set to be
 * found alike.
 */
export const generalTokens: readonly QuickrefEntry[] = [
  {
    token: raw`\n`,
    title: "Newline",
    description: "Matches a line feed, the character that ends a line.",
    example: { testString: "The first line,\n\nthe third line." },
    keywords: "newline linefeed break 10 U+000A u000a ^J",
    flavors: allBut("posix_bre"),
  },
  {
    token: raw`\r`,
    title: "Carriage return",
    description: "Matches a carriage return, the first half of a line break in Windows files.",
    keywords: "cr enter 13 U+000D u000d ^M",
    flavors: allBut("posix_bre"),
  },
  {
    token: raw`\t`,
    title: "Tab",
    description: "Matches a tab.",
    example: { testString: "Between this«\t»and that stands a tab." },
    keywords: "tabulator indent 9 U+0009 u0009 ^I",
    flavors: allBut("posix_bre"),
  },
  {
    token: raw`\0`,
    title: "Null character",
    description: "Matches the character with the code 0.",
    keywords: "nul zero 0 U+0000 u0000 ^@",
    flavors: allBut("java", "dotnet", "rust", "posix_bre"),
  },
  {
    token: raw`\a`,
    title: "Bell",
    description: "Matches the bell character, which makes old terminals ring.",
    keywords: "alert beep 7 U+0007 u0007 ^G",
    flavors: allBut("javascript", "posix_bre"),
  },
  {
    token: raw`\e`,
    title: "Escape character",
    description: "Matches the escape character, which begins the color codes of terminals.",
    keywords: "esc ansi 27 U+001B u001b ^[",
    flavors: ["pcre", "pcre2", "java", "dotnet", "posix_ere"],
  },
  {
    token: raw`\f`,
    title: "Form feed",
    description: "Matches a form feed, which ends a page.",
    keywords: "page 12 U+000C u000c ^L",
    flavors: allBut("posix_bre"),
  },
  {
    token: raw`\N{name}`,
    title: "Named character",
    description: "Matches the character with that name, such as comma or space.",
    keywords: "unicode names",
    flavors: ["python", "java", "posix_ere"],
  },
  {
    token: raw`\Q...\E`,
    title: "Quoted text",
    description:
      "Matches everything in between as it stands: no character there has a special meaning.",
    keywords: "verbatim quote",
    flavors: ["pcre", "pcre2", "golang", "java", "posix_ere"],
  },
];
