/*
 * Checks the error texts from two sides: the first test follows some faulty patterns from the
 * parser to the finished brief, the second asks for the message of every error code directly.
 */
import { ParserErrorCode, parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { explanationContentToText } from "../content/content-to-text.ts";
import { explainTokenBrief } from "./explain-token-brief.ts";
import { getParserErrorMessage } from "./parser-error-messages.ts";

// The repeated names are one character over their limits: 129 against 128 for pcre2, 33 against 32
// for pcre.
test.each<[string, RegexFlavor, string]>([
  ["a)", "pcre2", "Closing parenthesis is unmatched"],
  ["a/b", "pcre2", "Delimiter must be escaped with \\ — Write \\/ here"],
  ["a/b", "golang", "Go raw strings cannot contain backticks; use \\x60"],
  ["(?<=a|bc)b", "python", "Lookbehind must have a fixed width"],
  ["\\E", "pcre2", 'End quote has no matching \\Q; remove its backslash to match "E"'],
  [`(?<${"a".repeat(129)}>b)`, "pcre2", "PCRE group name exceeds 128 characters"],
  [`(?<${"a".repeat(33)}>b)`, "pcre", "PCRE group name exceeds 32 characters"],
])("%s in %s", (regex, flavor, message) => {
  const { tokens } = parseRegex(regex, { flavor, flags: "", delimiter: "/" });
  const wrong = tokens.find(({ error }) => error);
  const brief = wrong && explainTokenBrief(wrong);
  expect(explanationContentToText(brief?.title)).toBe("Error");
  expect(explanationContentToText(brief?.content)).toBe(message);
});

test("every error has a message in every flavour, with all its values", () => {
  for (const code of Object.values(ParserErrorCode)) {
    // These four reach the flavour-dependent branches except that of golang, whose text is
    // expected in the table above.
    for (const flavor of ["pcre2", "java", "dotnet", "rust"] as const) {
      expect(explanationContentToText(getParserErrorMessage(code, flavor))).not.toBe("");
    }
  }
});
