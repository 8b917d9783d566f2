import { parseRegex, REGEX_FLAVORS, type RegexFlavor, type Span } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { openEngine } from "../../../../engines/open-engine.ts";
import { match } from "../../../../engines/shared/test-runs.ts";
import {
  getDefaultRegexConfig,
  getRegexParserOptions,
  probeJavaScriptEngine,
} from "../../engines/index.ts";
import { explanationContentToText } from "../content/content-to-text.ts";
import { listOwnErrors } from "./own-errors.ts";
import { explainTokenError } from "./token-errors.ts";

const { raw } = String;

/** What people type or bring along from another flavour, by the text that it is meant to find. */
const slips: Record<string, readonly string[]> = {
  漢: [
    ...[raw`\u6f22`, raw`\u{6f22}`, raw`\x{6f22}`],
    ...[raw`[\u4e00-\u9fa5]`, raw`[\u{4e00}-\u{9fa5}]`, raw`[\x{4e00}-\x{9fa5}]`],
  ],
  "😀": [raw`\u{1F600}`, raw`\x{1F600}`, raw`\U0001F600`, raw`\uD83D\uDE00`, "[😀-😎]"],
  aa: [
    ...[raw`(?<n>a)\k<n>`, raw`(?<n>a)\k{n}`, raw`(?'n'a)\k'n'`, raw`(?<n>a)\g{n}`],
    ...["(?P<n>a)(?P=n)", raw`(?P<n>a)\g<n>`, raw`(a)\g1`, raw`(a)\g{1}`, raw`(b)?(a)\g{-1}`],
  ],
  aA: ["(?i)aa"],
  "a-.": [raw`[\w-.]+`, raw`[.-\w]+`],
  "+-*": ["[+-*/]+"],
  α: [raw`\p{Greek}`, raw`\p{IsGreek}`, raw`\p{Script=Greek}`],
  "a/b": ["a/b"],
  'a"b': ['a"b', raw`a\"b`],
  "a`b": ["a`b"],
  a: ["/a/g", "a/g", 'r"a"', '@"a"'],
  '"a"': ['"a"'],
};

/** Where no message could tell the flavour's way in a word. */
const deadEnds: Partial<Record<RegexFlavor, readonly string[]>> = {
  dotnet: ["[😀-😎]"],
  rust: ['@"a"'],
  posix_ere: [raw`\u{6f22}`, raw`\u{1F600}`, raw`(b)?(a)\g{-1}`, ...slips.α!],
};

interface Pattern {
  regex: string;
  flags: string;
  delimiter: string;
}

/** Does what a message says, there where it says it; nothing when it says only what is wrong. */
function follow(said: string, pattern: Pattern, { start, end }: Span): Pattern | undefined {
  const { regex, flags, delimiter } = pattern;
  const replace = (from: number, to: number, text: string): Pattern => {
    const [before, after = ""] = text.split("...");
    return { ...pattern, regex: regex.slice(0, from) + before + regex.slice(to) + after };
  };
  const [, text, spelling = ""] =
    / writes (\S+) as (\S+)$/.exec(said) ?? /^Leave out (\S+):/.exec(said) ?? [];
  if (text) {
    const place = regex.lastIndexOf(text, start);
    return replace(place, place + text.length, spelling);
  }
  const [, token] = /(?:Write|use) (\S+)(?: here)?$/.exec(said) ?? [];
  if (token) return replace(start, end, token);
  const [, flag] = /Switch on the flag (\w)$/.exec(said) ?? [];
  if (flag) return { ...pattern, flags: flags + flag };
  return said.endsWith("Change delimiter") && delimiter === '"'
    ? { ...pattern, delimiter: "#" }
    : undefined;
}

test.each(REGEX_FLAVORS)("who does in %s what errors say finds what was meant", async (flavor) => {
  probeJavaScriptEngine();
  const engine = await openEngine(flavor);

  function find(text: string, { regex, flags }: Pattern): string {
    const { packedMatchResult } = match(engine, [regex, flags, text], { flavor });
    const [start, end] = packedMatchResult.utf16Offsets ?? packedMatchResult.offsets;
    return text.slice(start, end);
  }

  /** The messages on the way to a text; none when the flavour reads the slip, or lacks what it holds. */
  function listFailures(slip: string, text: string): string[] {
    const messages: string[] = [];
    let next: Pattern = { ...getDefaultRegexConfig(flavor), regex: slip };
    for (;;) {
      const { tokens } = parseRegex(next.regex, getRegexParserOptions({ ...next, flavor }));
      const [error] = listOwnErrors(tokens);
      if (!error) return messages.length === 0 || find(text, next) === text ? [] : messages;
      const said = explanationContentToText(explainTokenError(...error));
      if (said.startsWith("Not available in")) return [];
      messages.push(said);
      const followed = follow(said, next, error[0].position);
      if (!followed || messages.length === 5) return messages;
      next = followed;
    }
  }

  const failures = Object.entries(slips).flatMap(([text, regexes]) =>
    regexes
      .map((slip) => [slip, ...listFailures(slip, text)])
      .filter(
        ([slip = "", ...messages]) => messages.length > 0 && !deadEnds[flavor]?.includes(slip),
      ),
  );
  expect(failures).toEqual([]);
});
