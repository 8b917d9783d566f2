/*
 * Runs the template helpers on small hand-made forms, apart from any real syntax table. The forms
 * are checked for their literal ends, then for how one is chosen by its opening text, and last for
 * the slots that a reader finds in a text.
 */
import { expect, it } from "vitest";
import { parsePattern } from "../test-parser.ts";
import { RegexScanner } from "./scanner.ts";
import {
  digits,
  formFinder,
  formReader,
  getClosingLiteral,
  getLiteralPrefix,
  identifier,
  type SyntaxTemplate,
  templateCursor,
  templateLiteral,
  templateOptional,
  templateSlot,
} from "./templates.ts";

/**
 * The comma and the maximum form one optional unit, so "{2}" yields one slot and "{2,5}" two.
 */
const bounds: SyntaxTemplate = {
  type: "quantifier",
  template: [
    templateLiteral("{"),
    templateSlot("minimum", digits),
    templateOptional(templateLiteral(","), templateSlot("maximum", digits)),
    templateLiteral("}"),
  ],
};

const closing = templateLiteral(")", { consume: false });

const namedGroup: SyntaxTemplate = {
  type: "group",
  kind: "named-capturing",
  template: [
    templateLiteral("(?<"),
    templateSlot("name", identifier),
    templateLiteral(">"),
    templateCursor(),
    closing,
  ],
};

const charClass: SyntaxTemplate = {
  type: "char-class",
  kind: "left-bracket",
  template: [
    templateLiteral("["),
    templateOptional(templateLiteral("^")),
    templateCursor(),
    templateLiteral("]", { consume: false }),
  ],
};

const comment: SyntaxTemplate = {
  type: "comment",
  kind: "group",
  template: [templateLiteral("(?#"), templateSlot("comment"), templateLiteral(")")],
};

const group = (open: string): SyntaxTemplate => ({
  type: "group",
  kind: "non-capturing",
  template: [templateLiteral(open), templateCursor(), closing],
});

it("knows how a form begins and ends", () => {
  // The prefix stops at the first part that isn't a required literal: "[" without the optional
  // "^".
  expect([namedGroup, charClass, comment].map(getLiteralPrefix)).toEqual(["(?<", "[", "(?#"]);
  expect(getClosingLiteral(charClass).value).toBe("]");
  const open: SyntaxTemplate = { type: "comment", template: [templateSlot("comment")] };
  expect(() => getClosingLiteral(open)).toThrow("Parser syntax must end with a literal");
});

it("prefers the longer form, then the earlier one", () => {
  // The last two are equal in content, so only the identity check of `toBe` shows which one was
  // chosen.
  const [short, long, again] = [group("(?"), group("(?<"), group("(?<")];
  const find = (forms: SyntaxTemplate[]) => formFinder(forms)(new RegexScanner("(?<n>"));
  expect(find([short, long, again])).toBe(long);
  expect(find([again, long, short])).toBe(again);
  // An empty opening is never chosen, though each text starts with it.
  expect(find([group("(*"), group("")])).toBeUndefined();
});

// Slot ends are exclusive: in "(?<ab" the name covers 3 to 5, and it is kept although the missing
// ">" leaves the form incomplete. "(?<ab>c" is complete without a ")".
it.each([
  ["(?<ab", false, [{ name: "name", start: 3, end: 5 }]],
  ["(?<ab>c", true, [{ name: "name", start: 3, end: 5 }]],
  ["(?<>c", true, [{ name: "name", start: 3, end: 3 }]],
  ["{2}", true, [{ name: "minimum", start: 1, end: 2 }]],
  [
    "{2,5}",
    true,
    [
      { name: "minimum", start: 1, end: 2 },
      { name: "maximum", start: 3, end: 4 },
    ],
  ],
])("reads %s up to where the text differs", (text, isComplete, slots) => {
  const { state } = parsePattern("");
  // Throws so that the test fails if reading a form already builds a token.
  const createToken = () => {
    throw new Error("Not called");
  };
  const read = formReader([namedGroup, bounds], createToken);
  expect(read(new RegexScanner(text), state)).toMatchObject({ isComplete, slots });
});
