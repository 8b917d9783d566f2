import { parseRegex, REGEX_FLAVORS } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { loadJudge } from "../../../../packages/regex-parser/src/engine-comparison/engines.ts";
import { explanationContentToText } from "../content/content-to-text.ts";
import { listOwnErrors } from "./own-errors.ts";
import { explainTokenError } from "./token-errors.ts";

/** What a flavour can be said to lack, and a pattern that its engine then has to refuse. */
const constructs: Readonly<Record<string, string>> = {
  "Atomic Group": "(?>a)",
  "Branch Reset Group": "(?|a|b)",
  Comment: "(?#a)",
  Conditional: "(a)(?(1)b|c)",
  "Extended: ignores white space and comments": "(?x)a",
  "Lazy quantifier": "a+?",
  "Lookahead conditional": "(?(?=a)b|c)",
  "Lookbehind conditional": "(?(?<=a)b|c)",
  Modifier: "(?i)a",
  "Modifier Group": "(?i:a)",
  "Named Backreference": "(?<name>a)\\k<name>",
  "Named Capturing Group": "(?<name>a)",
  "Negative Lookahead": "(?!a)",
  "Negative Lookbehind": "(?<!a)",
  "Non-Capturing Group": "(?:a)",
  "Numeric Backreference": "(a)\\1",
  "Positive Lookahead": "(?=a)",
  "Positive Lookbehind": "(?<=a)",
  "Possessive quantifier": "a++",
  Subroutine: "(a)(?1)",
  "Unicode Property": "\\p{L}",
  Verb: "a(*SKIP)b",
};

/** Everything that one wrong key makes of the constructs. */
function* listSlips(): Generator<string> {
  for (const regex of Object.values(constructs)) {
    for (let place = 0; place <= regex.length; place++) {
      const [before, behind] = [regex.slice(0, place), regex.slice(place)];
      yield before;
      yield before + behind.slice(1);
      yield before + behind.charAt(1) + behind.charAt(0) + behind.slice(2);
      yield before + behind.charAt(0).toLowerCase() + behind.slice(1);
      for (const sign of "+*? (<") yield before + sign + behind;
    }
  }
}

const slips = new Set(listSlips());

test.each(REGEX_FLAVORS)("%s is said to lack only what its engine refuses", async (flavor) => {
  const claim = /^Not available in .+?: (?<construct>.+)/;
  /** What the flavour is said to lack, and in which pattern. */
  const claims = new Map<string, string>();
  for (const regex of slips) {
    for (const [token, error] of listOwnErrors(parseRegex(regex, { flavor, flags: "" }).tokens)) {
      const said = explanationContentToText(explainTokenError(token, error));
      const { construct } = claim.exec(said)?.groups ?? {};
      if (construct) claims.set(construct, regex);
    }
  }
  const findEngineError = await loadJudge(flavor);
  // What has no pattern above is wrong as well: every engine takes the empty one.
  const wrong = [...claims].filter(([name]) => !findEngineError(constructs[name] ?? "", ""));
  expect(wrong).toEqual([]);
});
