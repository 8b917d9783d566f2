/*
 * Builds library entries for patterns on source code, CSV, markdown and style sheets. Several need
 * a feature of one engine: the backtracking verbs and recursion of PCRE2, the capture stacks of
 * .NET, or the lookbehind in the JavaScript entry. Changing a flavor therefore means writing the
 * pattern anew, not just another label. Entries without an editorMode get "match" from
 * createPatternEntry; the others also hand over a substitution or an extraction, whose result on
 * the sample text the tests compare in full.
 */
import { createPatternEntry, type FirstEntry } from "./create-entry.ts";

/**
 * Keeps the backslashes of the patterns. A backtick cannot stand bare in such a template, and with
 * a backslash before it the backslash would stay in the text, so the comment pattern writes it as
 * `\x60`, which the engine reads as the same character. Sample texts are ordinary templates, where
 * `\\` gives one backslash: the string after `let quote =` begins with an escaped quote, runs on
 * over the comment marks and is skipped as a whole. The quotes in the markdown pattern are escaped
 * because the double quote is the delimiter for java.
 */
const { raw } = String;

/**
 * Order and edges matter in these patterns. For `a = "//"; // here` the string branch comes first,
 * and `(*SKIP)(*F)` makes the search go on behind the string, so only the real comment is found.
 * In the CSV pattern `(?|` gives both branches group 1, and `Mori,,` yields three fields, two of
 * them empty; from the second field on, the match itself begins with the comma. `#12345` fails
 * since no permitted length ends at `\b`. In `parseHTMLText` the first branch matches before H,
 * the second before the T of Text. The check with "" expects an empty match, which differs from
 * null.
 */
export const codeAndMarkup: FirstEntry[] = [
  createPatternEntry({
    title: "Comments, but not in strings",
    description: `Finds \`// …\` and \`/* … */\` in C, Java, JavaScript and their like. Strings are matched first and thrown away, so that \`"http://"\` is no comment.

**Its limits:** Strings over several lines, except between backticks, and JavaScript's patterns, in which a slash can mean anything.`,
    flavor: "pcre2",
    flags: "g",
    regex: raw`(?:"(?:[^"\\\n]|\\.)*+"|'(?:[^'\\\n]|\\.)*+'|\x60(?:[^\x60\\]|\\.)*+\x60)(*SKIP)(*F)|\/\/.*|\/\*(?s:.*?)\*\/`,
    text: `const home = "http://example.org"; // where it begins
/* Two
   lines */ let quote = '\\'/* no comment */';`,
    checks: [
      [`a = "//"; // here`, "// here"],
      ["/* one */ two */", "/* one */", "The first end counts"],
      ["'/* in a string */'", null],
      ["get(`https://a.example/b`); // here", "// here", "JavaScript's third kind of string"],
    ],
  }),
  createPatternEntry({
    title: "Brackets within brackets",
    description: `A pair of round brackets with all that is nested in it, at any depth. The pattern calls itself with \`(?R)\`.

**Its limits:** Brackets in strings count too, and of a pair that is never closed only the inner ones are found.`,
    flavor: "pcre2",
    flags: "g",
    regex: raw`\((?:[^()]++|(?R))*+\)`,
    text: "f(a, g(b, (c + d)), h()) and (an open (pair)",
    checks: [
      ["f(a, g(b), c)", "(a, g(b), c)"],
      ["(an open (pair)", "(pair)", "The open one is passed over"],
      [")(", null],
    ],
  }),
  createPatternEntry({
    title: "Balanced braces with .NET's own counting",
    description: `.NET has no recursion, but a stack for every group: \`(?<open>\\{)\` puts a capture on it, \`(?<-open>\\})\` takes one off, and \`(?(open)(?!))\` fails while one is left.

**Its limits:** Braces in strings and comments count like any other.`,
    flavor: "dotnet",
    flags: "g",
    regex: raw`\{(?>[^{}]+|(?<open>\{)|(?<-open>\}))*(?(open)(?!))\}`,
    text: "if (a) { b({ c: 1 }); } else { d(); }",
    checks: [
      ["x { a { b } c } y", "{ a { b } c }"],
      ["{ a { b }", "{ b }", "The open one is passed over"],
      ["}{", null],
    ],
  }),
  createPatternEntry({
    title: "CSV fields, quoted or not",
    description: `Takes one field at a time, always in group 1, with or without its quotes. Doubled quotes stay doubled; replace \`""\` afterwards.

**Its limits:** Semicolons or tabs in place of commas: change the three commas in the pattern.`,
    flavor: "pcre2",
    flags: "gm",
    regex: raw`(?:^|,)(?|"((?:[^"]|"")*+)"|([^",\r\n]*+))(?=,|\r?$)`,
    text: `name,city,note
"Okafor, M.",Lagos,"says ""hello"""
Mori,,`,
    checks: [
      [`"Okafor, M.",Lagos`, `"Okafor, M."`],
      ["a,b", "a"],
      [`"open`, null, "A quote that is never closed"],
    ],
  }),
  createPatternEntry({
    title: "Links in markdown",
    description: `Text, address and title of \`[text](address "title")\` in groups 1 to 3.

**Its limits:** Links by reference such as \`[text][1]\`, square brackets in the text, and round ones in the address. Pictures are found too: their mark \`!\` stands before the match.`,
    flavor: "java",
    flags: "g",
    regex: raw`\[([^\[\]\n]+)\]\(([^()\s]+)(?:\s+\"([^\"]*)\")?\)`,
    text: `See [the guide](https://example.org/guide "Guide") and [part two](two.md), not [this] (one).`,
    checks: [
      ["see [here](a.md).", "[here](a.md)"],
      [`[a](b "c")`, `[a](b "c")`],
      ["[a] (b)", null, "No blank between the two"],
      ["[a][1]", null, "Links by reference are not covered"],
    ],
  }),
  createPatternEntry({
    title: "Table of contents of a markdown text",
    description: `Takes the headings out of a text, each on a line with its marks. Copy the result, or lead it into a list.

**Its limits:** Headings that are underlined with \`===\`, and lines in code that begin with \`#\`.`,
    flavor: "javascript",
    flags: "gm",
    editorMode: "extraction",
    regex: raw`^(#{1,6})[ \t]+(.*?)(?:[ \t]+#+)?[ \t]*$`,
    extraction: "$1 $2\n",
    text: "# Sieves\n\nText.\n\n## Coarse ones ##\n\n#5 is no heading\n\n## Fine ones",
    checks: [
      ["## Coarse ones ##", "## Coarse ones ##"],
      ["#5 is no heading", null, "A blank must follow"],
      ["# From C to C#", "# From C to C#", "This one belongs to the name"],
      ["####### seven", null, "There are six levels"],
    ],
  }),
  createPatternEntry({
    title: "Colours of style sheets in hex",
    description: `The short and the long form, each with or without its transparency: 3, 4, 6 or 8 digits.

**Its limits:** Anchors that look like colours: \`#feed\` in an address is found too.`,
    flavor: "rust",
    flags: "g",
    regex: raw`#(?:[0-9a-fA-F]{3,4}|[0-9a-fA-F]{6}|[0-9a-fA-F]{8})\b`,
    text: "color: #1d60bc; background: #fff8; border-color: #12345;",
    checks: [
      ["#fff;", "#fff"],
      ["#1D60BC80", "#1D60BC80"],
      ["#12345", null, "No colour has five digits"],
      ["page.html#feed", "#feed", "An anchor can look like a colour"],
    ],
  }),
  createPatternEntry({
    title: "From camelCase to snake_case",
    description: `Puts an underscore between the words of a name, also after an abbreviation: \`parseHTMLText\` becomes \`parse_HTML_Text\`. The pattern matches only places, never letters.

**Its limits:** The capitals: JavaScript's replacements cannot change them. Call \`toLowerCase()\` on the result.`,
    flavor: "javascript",
    flags: "g",
    editorMode: "substitution",
    regex: raw`(?<=[a-z0-9])(?=[A-Z])|(?<=[A-Z])(?=[A-Z][a-z])`,
    substitution: "_",
    text: "userName parseHTMLText ID x1Y",
    checks: [
      ["userName", ""],
      ["username", null],
      ["HTML", null, "An abbreviation is one word"],
    ],
  }),
];
