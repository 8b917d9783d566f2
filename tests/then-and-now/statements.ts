/*
 * Turns what the explainer, formatter, converter and code generator make of one pattern into plain
 * texts, each under its own name. The explanation comes first and is the only text for a slip or
 * for a pattern that does not parse. `compare-flavor.ts` runs this from two bundles and matches
 * the texts by name, so a renamed statement shows up as a difference on both sides.
 */
import { convertRegex } from "@sievelab/regex-converter";
import { formatRegex } from "@sievelab/regex-formatter";
import {
  getDelimiters,
  type ParserOptions,
  parseRegex,
  type RegexFlavor,
} from "@sievelab/regex-parser";
import { explainPattern } from "../../apps/web/explanation/pattern/explain-pattern.ts";
import { explanationToText } from "../../apps/web/explanation/pattern/explanation-text.ts";
import type { CodeLanguageKey } from "../../apps/web/tools/code-generator/code-language-names.ts";
import { codeLanguages, generateCode } from "../../apps/web/tools/code-generator/code-languages.ts";
import type { ComparedPattern } from "./patterns.ts";

/**
 * All that people can read about a pattern, by the name of what says it. Older commits have to offer what
 * this file imports, so it imports little.
 */
export function listStatements(
  { regex, flags, isWhole }: ComparedPattern,
  flavor: RegexFlavor,
  targetFlavors: readonly RegexFlavor[],
): Map<string, string> {
  const statements = new Map<string, string>();
  // An exception becomes the statement's text, so one failing tool does not stop the others, and a
  // changed error counts as a difference.
  const add = (name: string, say: () => string) => {
    try {
      statements.set(name, say());
    } catch (error) {
      statements.set(name, `throws ${error}`);
    }
  };
  const delimiter = getDelimiters(flavor)[0]!;
  const options: ParserOptions = { flavor, flags, delimiter, invalidFlagsBehavior: "sanitize" };
  add("explanation", () => explanationToText(explainPattern(regex, options), {}));
  if (!isWhole || parseRegex(regex, options).patternError) return statements;

  // The added `x` overrides the flags in `options` for this call only: "g" becomes "gx" here and
  // stays "g" elsewhere.
  add("format", () => {
    const layout = { maxLineWidth: 40, indentationWidth: 2 };
    return JSON.stringify(formatRegex(regex, { ...options, flags: `${flags}x` }, layout));
  });
  for (const targetFlavor of targetFlavors) {
    for (const mode of ["loose", "exact"] as const) {
      // The comma matters: `compare-flavor.ts` cuts the name there to leave out the mode.
      add(`as ${targetFlavor}, ${mode}`, () => {
        const source = { regex, flags, sourceFlavor: flavor, sourceDelimiter: delimiter, mode };
        const { status, target, changes } = convertRegex(source, { targetFlavor }).pattern;
        return `${status} /${target.regex}/${target.flags} ${changes.length} changes`;
      });
    }
  }
  const input = {
    ...{ regex, flags, delimiter, flavor, isGlobal: flags.includes("g") },
    ...{ isSubstituting: false, substString: "", namedGroups: [] },
    testStrings: [{ name: "Input 1", value: "a" }],
  };
  for (const language of Object.keys(codeLanguages) as CodeLanguageKey[]) {
    // Returning undefined drops the `token` property. With the cycle left in, `JSON.stringify`
    // would throw, and `add` would record that error in place of the code.
    add(`code for ${language}`, () =>
      // What it says of the pattern points at tokens, which know each other.
      JSON.stringify(generateCode(language, { mode: "regex", input }), (key, value) =>
        key === "token" ? undefined : value,
      ),
    );
  }
  return statements;
}
