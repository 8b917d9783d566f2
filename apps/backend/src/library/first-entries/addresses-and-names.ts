/*
 * Builds library entries for addresses, phone numbers, identifiers, version numbers and names. The
 * createPatternEntry calls run once, when the module is imported, and turn a pattern with its
 * sample text and checks into a workspace. A check with a string becomes a unit test that compares
 * the full match, and one with null becomes a test that nothing matches. The flavor picks the
 * engine and the delimiter, so the syntax of a pattern must suit it. first-entries.ts spreads the
 * array into the whole library, which makes the order here the order there. Titles serve as keys
 * in the tests and must change in both places.
 */
import { createPatternEntry, type FirstEntry } from "./create-entry.ts";

/**
 * A template tag that leaves backslashes as they are typed. Without it `\.` would reach the engine
 * as a bare dot that takes any character, `\b` would become a backspace, and the `\1` of the
 * hardware pattern would not even compile. It works when taken off String because it does not use
 * `this`. Two things still act inside such a template: a dollar sign with an opening brace starts
 * an interpolation, and a backtick ends it. The descriptions are ordinary templates, so there a
 * backslash is needed before each backtick.
 */
const { raw } = String;

/**
 * Boundaries do much of the work here. A domain part has at most 1 + 61 + 1 = 63 characters, with
 * hyphens only in the middle. In the IPv4 pattern, 300 fails because `[1-9]?\d` takes 30 and then
 * needs a dot, and `\b` forbids a start at the second digit. In a row of fourteen hardware pairs
 * the first six are refused by `(?!\1)`, later starts by the lookbehind. In "Last name first"
 * group 1 is lazy but grows until one word is left before the line end, and group 3 puts a
 * carriage return back, so Windows line ends survive.
 */
export const addressesAndNames: FirstEntry[] = [
  createPatternEntry({
    title: "E-mail addresses as people write them",
    description: `Not the whole standard, on purpose: it accepts what a sign-up form sees, and refuses what is surely a slip. The tests say where the line runs.

**Its limits:**

- Quoted names such as \`"john smith"@example.org\` and domains in other scripts, which exist but are rare.
- Whether anybody reads the mail: only a message to the address tells.`,
    flavor: "javascript",
    flags: "i",
    editorMode: "unit-tests",
    regex: raw`^[a-z0-9_%+-]+(?:\.[a-z0-9_%+-]+)*@(?:[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?\.)+[a-z]{2,63}$`,
    text: "ada.lovelace+notes@mail.example.org",
    checks: [
      ["ada.lovelace+notes@mail.example.org", "ada.lovelace+notes@mail.example.org"],
      ["ada@localhost", null, "A name without a dot is a slip more often than a domain"],
      ["ada..lovelace@example.org", null, "Dots do not follow each other"],
      ["ada@-example.org", null, "No part of a domain begins with a hyphen"],
      [raw`"ada lovelace"@example.org`, null, "Allowed by the standard, but not covered"],
      ["ada@exämple.org", null, "Domains in other scripts are not covered"],
    ],
  }),
  createPatternEntry({
    title: "Phone numbers in a list",
    description: `Finds telephone numbers with their area code, with or without the one of the country, however they are grouped.

**Its limits:**

- Numbers in pairs, such as \`01 23 45 67 89\`, and short ones without an area code.
- Any other number of nine digits or more, such as that of an order, is found too.`,
    flavor: "pcre2",
    flags: "g",
    regex: raw`(?<![\w+])(?:\+\d{1,3}[ -]?(?:\(0\) ?)?)?\(?\d{2,5}\)?(?: ?\/ ?|[ -]?)\d{3,4}(?:[ -]?\d{2,4}){1,2}(?!\w)`,
    text: "Ada Lovelace, +44 20 7946 0958\nGrace Hopper, (555) 010-0199\nEmmy Noether, 030/5550123\nborn 1882-03-23",
    checks: [
      ["call +1 (555) 010-0199 now", "+1 (555) 010-0199"],
      ["0170 1234567", "0170 1234567"],
      ["+49 (0)30 5550123", "+49 (0)30 5550123"],
      ["030 / 555 01 23", "030 / 555 01 23"],
      ["on 2026-02-03 at 10.0.0.12", null, "Dates and addresses are none"],
      ["01 23 45 67 89", null, "Pairs are not covered"],
      ["order 202602031", "202602031", "A long number can look like one"],
    ],
  }),
  createPatternEntry({
    title: "Web addresses in running text",
    description: `Finds links in prose, and leaves the full stop or bracket behind them out.

**Its limits:**

- Addresses without \`http://\`, such as \`example.org\`.
- A closing bracket that belongs to the address: the last one of \`…/Set_(music)\` is cut off.`,
    flavor: "javascript",
    flags: "gi",
    regex: raw`\bhttps?:\/\/[^\s<>"'“”«»。，]*[^\s<>"'“”«»。，.,;:!?*()\[\]{}]`,
    text: "Read https://example.org/a?b=1#c, then (http://example.com/x_y). Not example.net.",
    checks: [
      ["(see https://example.org/a).", "https://example.org/a"],
      ["example.org", null, "It needs its protocol"],
      ["https://example.org/Set_(music)", "https://example.org/Set_(music", "Brackets at the end"],
    ],
  }),
  createPatternEntry({
    title: "IPv4 addresses without impossible numbers",
    description: `Every part goes from 0 to 255. Made for an engine without lookarounds, so it runs in linear time over a log of any size.

**Its limits:** What stands around the address: \`1.2.3.4.5\` gives its first four numbers. Where that matters, compare the character behind the match.`,
    flavor: "golang",
    flags: "g",
    regex: raw`\b(?:(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)\.){3}(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)\b`,
    text: "10.0.0.7 -> 192.168.1.255:443, refused 300.1.1.1 and 010.1.1.1",
    checks: [
      ["to 192.168.1.255:443", "192.168.1.255"],
      ["256.1.1.1", null],
      ["1.2.3", null, "Four parts are needed"],
      ["1.2.3.4.5", "1.2.3.4", "What follows is not looked at"],
    ],
  }),
  createPatternEntry({
    title: "Hardware addresses with one kind of sign",
    description: `Six pairs of digits with colons or hyphens between them. The group remembers the first sign, and the others must be the same.

**Its limits:** The form with dots, \`001a.2b3c.4d5e\`, and longer rows of pairs, as firewalls write them.`,
    flavor: "java",
    flags: "gi",
    regex: raw`(?<![:-])\b[0-9a-f]{2}([:-])(?:[0-9a-f]{2}\1){4}[0-9a-f]{2}\b(?!\1)`,
    text: "eth0 00:1a:2b:3c:4d:5e\nwlan 00-1A-2B-3C-4D-5F\nodd  00:1a-2b:3c:4d:5e",
    checks: [
      ["00-1A-2B-3C-4D-5F", "00-1A-2B-3C-4D-5F"],
      ["00:1a-2b:3c:4d:5e", null, "Mixed signs"],
      ["01:00:5e:00:00:01:aa:bb:cc:dd:ee:ff:08:00", null, "A firewall's row of several is none"],
      ["001a.2b3c.4d5e", null, "The form with dots is not covered"],
    ],
  }),
  createPatternEntry({
    title: "UUIDs of versions 1 to 8",
    description: `Checks the digits that tell the version and the variant, so that not every long hexadecimal text passes.

**Its limits:** The two special ones, all noughts and all \`f\`, and UUIDs without hyphens.`,
    flavor: "javascript",
    flags: "gi",
    editorMode: "unit-tests",
    regex: raw`\b[0-9a-f]{8}-[0-9a-f]{4}-[1-8][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}\b`,
    text: "request 0192f0c1-7d3a-7cc2-9b1e-5a3f6d2e8b04 done",
    checks: [
      ["0192F0C1-7D3A-7CC2-9B1E-5A3F6D2E8B04", "0192F0C1-7D3A-7CC2-9B1E-5A3F6D2E8B04"],
      ["0192f0c1-7d3a-9cc2-9b1e-5a3f6d2e8b04", null, "There is no version 9"],
      ["00000000-0000-0000-0000-000000000000", null, "The empty one is not covered"],
    ],
  }),
  createPatternEntry({
    title: "Semantic version numbers",
    description: `Major, minor, patch, pre-release and build as named groups. Leading noughts are refused, as the rules want it.

**Its limits:** A \`v\` before the number, and short forms such as \`1.2\`.`,
    flavor: "dotnet",
    flags: "m",
    editorMode: "unit-tests",
    regex: raw`^(?<major>0|[1-9][0-9]*)\.(?<minor>0|[1-9][0-9]*)\.(?<patch>0|[1-9][0-9]*)(?:-(?<pre>(?:0|[1-9][0-9]*|[0-9]*[a-zA-Z-][0-9a-zA-Z-]*)(?:\.(?:0|[1-9][0-9]*|[0-9]*[a-zA-Z-][0-9a-zA-Z-]*))*))?(?:\+(?<build>[0-9a-zA-Z-]+(?:\.[0-9a-zA-Z-]+)*))?$`,
    text: "2.14.0-rc.1+build.5",
    checks: [
      ["2.14.0-rc.1+build.5", "2.14.0-rc.1+build.5"],
      ["1.02.3", null, "A leading nought"],
      ["1.0.0-01", null, "One in a pre-release"],
      ["v1.2.3", null, "The letter is not part of the number"],
    ],
  }),
  createPatternEntry({
    title: "Last name first",
    description: `Swaps first and last names: \`Ada Lovelace\` becomes \`Lovelace, Ada\`. All given names stay together.

**Its limits:** Family names of several words: \`Ludwig van Beethoven\` becomes \`Beethoven, Ludwig van\`.`,
    flavor: "golang",
    flags: "gm",
    editorMode: "substitution",
    regex: raw`^[ \t]*([^\s,][^,\r\n]*?)[ \t]+([^\s,]+)[ \t]*(\r?)$`,
    substitution: "$2, $1$3",
    text: "Ada Lovelace\nGrace Brewster Hopper\nLudwig van Beethoven\nHypatia",
    checks: [
      ["Ada Lovelace", "Ada Lovelace"],
      ["Hypatia", null, "A single name stays"],
      ["Lovelace, Ada", null, "So does one that is swapped already"],
    ],
  }),
];
