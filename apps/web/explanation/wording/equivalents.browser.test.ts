import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import type { JSHandle } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";
import { type ExplanationContent, isContentList } from "../content/explanation-content.ts";
import { explainPattern } from "../pattern/explain-pattern.ts";

const characters =
  "aZ_5\t\n\v\f\r \x1c\x85\xa0éßÿ²½٣ǅªʰⅣ\u0301\u0903\u200d\u200b\u203f\u2028\u2029\u1680\u2003\u202f\u3000\ufeff漢Ωк$+~!«€\0ſK";

const shorthands = "\\d \\D \\w \\W \\s \\S".split(" ");
const classNames = "Alnum Alpha Blank Cntrl Digit Graph Lower Print Punct Space Upper XDigit".split(
  " ",
);

/** The classes that have another way to write them; Java's named ones look like properties. */
const listPatterns = (flavor: RegexFlavor) => [
  ...shorthands,
  ...classNames.map((name) => (flavor === "java" ? `\\p{${name}}` : `[[:${name.toLowerCase()}:]]`)),
];

let page: Awaited<ReturnType<typeof openModulePage>>;
let engines: JSHandle<typeof import("./equivalents.fixture.ts")>;

beforeAll(async () => {
  page = await openModulePage();
  engines = await page.evaluateHandle(
    (url): Promise<typeof import("./equivalents.fixture.ts")> => import(url),
    "/apps/web/explanation/wording/equivalents.fixture.ts",
  );
});

/** The pieces of regex that a content gives as examples. */
function listSamples(content: ExplanationContent): string[] {
  if (!content || typeof content !== "object") return [];
  if (isContentList(content)) return content.flatMap(listSamples);
  switch (content.type) {
    case "syntax":
      return content.kind === "sample" ? [String(content.content)] : [];
    case "message":
      return listSamples(content.values);
    case "detail":
      return listSamples([content.content, content.details]);
    case "lines":
      return listSamples(content.items);
    default:
      return [];
  }
}

const find = (flavor: RegexFlavor, flags: string, patterns: string[], text = characters) =>
  page.evaluate(([{ findCharacters }, ...input]) => findCharacters(...input), [
    engines,
    flavor,
    flags,
    patterns,
    text,
  ] as const);

test.each<[flavor: RegexFlavor, flags: string]>([
  ["pcre2", ""],
  ["pcre2", "u"],
  ["pcre", ""],
  ["pcre", "u"],
  ["javascript", ""],
  ["python", "a"],
  ["golang", ""],
  ["java", ""],
  ["java", "U"],
  ["dotnet", ""],
  ["rust", ""],
  ["rust", "u"],
  ["posix_ere", ""],
])("what is called equivalent in %s with the flags %j is", async (flavor, flags) => {
  const options = { flavor, flags };
  const pairs = listPatterns(flavor).flatMap((pattern) => {
    if (parseRegex(pattern, options).patternError) return [];
    const [node] = explainPattern(pattern, options).nodes;
    const [sample] = listSamples([node?.children[0]?.content, node?.content]);
    return sample ? [{ pattern, sample }] : [];
  });
  expect(pairs.length).toBeGreaterThan(1);
  const found = await find(
    flavor,
    flags,
    pairs.map(({ pattern }) => pattern),
  );
  const expected = await find(
    flavor,
    flags,
    pairs.map(({ sample }) => sample),
  );
  expect(pairs.map((pair, index) => ({ ...pair, found: found[index] }))).toEqual(
    pairs.map((pair, index) => ({ ...pair, found: expected[index] })),
  );
});

/** What may end a line, each after a letter of its own. */
const lineEnds: [letter: string, end: string, ...names: string[]][] = [
  ["a", "\n", "\\n"],
  ["b", "\r", "\\r"],
  ["c", "\x85", "\\x85", "\\u0085"],
  ["d", "\u2028", "\\u2028"],
  ["e", "\u2029", "\\u2029"],
  ["f", "\f", "\\f"],
  ["g", "\v", "\\v"],
];

test.each<[flavor: RegexFlavor, flags: string]>([
  ["pcre2", ""],
  ["pcre", ""],
  ["javascript", ""],
  ["python", ""],
  ["golang", ""],
  ["java", ""],
  ["java", "d"],
  ["dotnet", ""],
  ["rust", "u"],
  ["rust", "uR"],
  ["posix_ere", ""],
  ["posix_bre", ""],
])("what is said to end a line in %s with the flags %j does", async (flavor, flags) => {
  const multiline = `m${flags}`;
  const [anchor, dot] = explainPattern("$.", { flavor, flags: multiline }).nodes;
  const text = lineEnds.map(([letter, end]) => letter + end).join("");
  const [atEnd = "", beforeDot = ""] = await find(flavor, multiline, ["[a-g]$", "[a-g]."], text);
  const listed = (names: string[]) =>
    lineEnds.filter(([, , ...ways]) => ways.some((name) => names.includes(name))).map(([it]) => it);
  expect([...atEnd]).toEqual(listed(listSamples(anchor?.content)));
  expect(lineEnds.map(([it]) => it).filter((it) => !beforeDot.includes(it))).toEqual(
    listed(listSamples(dot?.content)),
  );
});
