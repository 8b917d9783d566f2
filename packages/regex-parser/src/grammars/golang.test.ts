import { expect, test } from "vitest";
import { parseRegex } from "../parse.ts";
import { listErrors, tokenAt } from "../test-parser.ts";

const { raw } = String;

function parse(pattern: string, flags = "") {
  return parseRegex(pattern, { flavor: "golang", flags, delimiter: "`" });
}

test.each([
  ["a{1001}", ["{1001} QUANTIFIER_TOO_LARGE"]],
  ["(a{100}){11}", ["{100} QUANTIFIER_TOO_LARGE"]],
  ["((a{10}){10}){11}", ["{10} QUANTIFIER_TOO_LARGE"]],
  ["(a*){2000}", ["{2000} QUANTIFIER_TOO_LARGE"]],
  ["(a{3,}){334}", ["{3,} QUANTIFIER_TOO_LARGE"]],
  [raw`\x{110000}`, [raw`\x{110000} ESCAPE_HEX_VALUE_TOO_LARGE`]],
  [raw`\u0041`, [raw`\u ESCAPE_UNRECOGNIZED`]],
  ["\\`", ["\\` GOLANG_ESCAPE_BACKTICK_NOT_ALLOWED"]],
  ["[`]", ["` TOKEN_DELIMITER_UNESCAPED"]],
])("says what is wrong with %s", (pattern, errors) => {
  expect(listErrors(parse(pattern).tokens)).toEqual(errors);
});

test("flag U turns the laziness of quantifiers round, for as long as it holds", () => {
  const { tokens } = parse("a*b*?(?-U)c*");
  const lazy = parse("a*b*?(?-U)c*", "U").tokens;
  const behaviorsAt = (list: typeof tokens) =>
    [1, 3, 11].map((start) => {
      const token = tokenAt(list, start);
      return token.type === "quantifier" && token.behavior;
    });
  expect(behaviorsAt(tokens)).toEqual(["normal", "lazy", "normal"]);
  expect(behaviorsAt(lazy)).toEqual(["lazy", "normal", "normal"]);
});
