/*
 * Runs the examples of one flavor through the match runner, one after another, and writes the
 * matches back into the text with the marks that the examples use. The caller can then compare two
 * strings, `shown` and `found`, for each token.
 */
import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import {
  createMatchRunner,
  getDefaultRegexConfig,
  getMatchGroupRange,
  type MatchGroup,
  PARSER_FEATURE_FLAGS,
  probeJavaScriptEngine,
} from "../engines/index.ts";
import { quickrefEntries } from "./content/categories.ts";
import { getPlainText } from "./content/marked-text.ts";
import { getExampleFlags } from "./panel/load-example-button.tsx";

/** What every example of a flavor shows, and what the flavor's engine finds in its text. */
export async function runExamples(flavor: RegexFlavor) {
  probeJavaScriptEngine();
  const { delimiter } = getDefaultRegexConfig(flavor);
  const runner = createMatchRunner();
  const outcomes = [];
  for (const { token, example, flavors } of quickrefEntries.ALL_TOKENS) {
    if (example?.regex === undefined || !flavors.includes(flavor)) continue;
    const { regex, testString } = example;
    // The marks are taken out before the run, so the ranges that come back count positions in the
    // plain text, and `markMatches` must be given that same text.
    const payload = {
      regex,
      flags: getExampleFlags(example, flavor),
      delimiter,
      testString: getPlainText(testString),
    };
    const options = { ...payload, flavor, featureFlags: PARSER_FEATURE_FLAGS };
    const run = await runner.runMatch(payload, {
      signal: new AbortController().signal,
      workerOptions: { flavor, isDebugging: false, calculateSteps: false },
    });
    // A run without success becomes its JSON, so it shows up as a difference and the other
    // examples still run.
    const found =
      run.status === "success"
        ? markMatches(payload.testString, run.data.result.getMatchResult())
        : JSON.stringify(run);
    const isRefused = parseRegex(regex, options).patternError;
    outcomes.push({ token, shown: testString, found: isRefused ? "refused by the parser" : found });
  }
  runner.dispose();
  return outcomes;
}

/** Marks a text as the examples are marked: where groups overlap, the innermost counts. */
function markMatches(text: string, matches: readonly (readonly MatchGroup[])[]): string {
  let marked = "";
  let position = 0;
  for (const groups of matches) {
    const ranges = groups.flatMap((group) => {
      const range = getMatchGroupRange(group);
      return range ? [{ number: group.groupNum, ...range }] : [];
    });
    // The first range has to be the whole match; it sets where marking starts and ends.
    const { start, end } = ranges[0]!;
    marked += text.slice(position, start) + (start === end ? "«»" : "");
    position = start;
    while (position < end) {
      // Each step runs to the next border of any group, and the highest group number covering it
      // wins. In "ab", with the match at 0 to 2 and group 1 at 1 to 2, this gives «a»«1|b».
      const covering = ranges.filter((range) => range.start <= position && position < range.end);
      const group = Math.max(...covering.map(({ number }) => number));
      const borders = ranges.flatMap((range) => [range.start, range.end]);
      const next = Math.min(...borders.filter((border) => border > position));
      marked += `«${group ? `${group}|` : ""}${text.slice(position, next)}»`;
      position = next;
    }
  }
  return marked + text.slice(position);
}
