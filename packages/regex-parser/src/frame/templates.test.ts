import { describe, expect, it } from "vitest";
import { RegexScanner } from "./scanner.ts";
import {
  findLongestTemplate,
  getClosingLiteral,
  getLiteralPrefix,
  getSlotText,
  matchDelimitedTemplate,
  type SyntaxTemplate,
  templateCursor,
  templateLiteral,
  templateOptional,
  templateSlot,
} from "./templates.ts";

const closing = templateLiteral(")", { consume: false });

const namedGroup: SyntaxTemplate = {
  type: "group",
  kind: "named-capturing",
  template: [
    templateLiteral("(?<"),
    templateSlot("name"),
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
  expect([namedGroup, charClass, comment].map(getLiteralPrefix)).toEqual(["(?<", "[", "(?#"]);
  expect(getClosingLiteral(charClass).value).toBe("]");
  const open: SyntaxTemplate = { type: "comment", template: [templateSlot("comment")] };
  expect(() => getClosingLiteral(open)).toThrow("Parser syntax must end with a literal");
});

it("prefers the longer form, then the earlier one, and does not move", () => {
  const [short, long, again] = [group("(?"), group("(?<"), group("(?<")];
  const scanner = new RegexScanner("(?<n>");
  expect(findLongestTemplate(scanner, [short, long, again])).toBe(long);
  expect(findLongestTemplate(scanner, [again, long, short])).toBe(again);
  expect(findLongestTemplate(scanner, [group("(*"), group("")])).toBeUndefined();
  expect(scanner.position).toBe(0);
});

describe("slots", () => {
  it.each([
    [namedGroup, "(?<abc>", true, "abc"],
    [namedGroup, "(?<abc", false, "abc"],
    [namedGroup, "(?P<abc>", true, undefined],
    [comment, "(?#note)", true, "note"],
    [undefined, "(?#note)", true, undefined],
  ])("%# give their text", (syntax, string, isComplete, text) => {
    expect(getSlotText({ syntax, string, isComplete })).toBe(text);
  });

  it.each([
    ["(?<ab", false, 5],
    ["(?<ab>c", true, 6],
  ])("are read from %s", (text, isComplete, end) => {
    const scanner = new RegexScanner(text);
    const match = matchDelimitedTemplate(scanner, [namedGroup], (source) =>
      source.eatIdentifierWord(),
    );
    expect(match).toEqual({ syntax: namedGroup, isComplete, value: "ab" });
    expect(scanner.position).toBe(end);
  });
});
