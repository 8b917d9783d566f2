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

/** The first piece of regex that a content gives as an example. */
function findSample(content: ExplanationContent): string | undefined {
  if (!content || typeof content !== "object") return undefined;
  if (isContentList(content)) return content.map(findSample).find(Boolean);
  switch (content.type) {
    case "syntax":
      return content.kind === "sample" ? String(content.content) : undefined;
    case "message":
      return findSample(content.values);
    case "detail":
      return findSample([content.content, content.details]);
    case "lines":
      return findSample(content.items);
    default:
      return undefined;
  }
}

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
    const sample = findSample(node?.children[0]?.content) ?? findSample(node?.content);
    return sample ? [{ pattern, sample }] : [];
  });
  expect(pairs.length).toBeGreaterThan(1);
  const find = (regexes: string[]) =>
    page.evaluate(([{ findCharacters }, ...input]) => findCharacters(...input), [
      engines,
      flavor,
      flags,
      regexes,
      characters,
    ] as const);
  const found = await find(pairs.map(({ pattern }) => pattern));
  const expected = await find(pairs.map(({ sample }) => sample));
  expect(pairs.map((pair, index) => ({ ...pair, found: found[index] }))).toEqual(
    pairs.map((pair, index) => ({ ...pair, found: expected[index] })),
  );
});
