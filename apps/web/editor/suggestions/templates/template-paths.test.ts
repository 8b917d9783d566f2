/*
 * Checks how templates unfold into paths, using small handmade templates first and then every form
 * of every flavor in both modes. Paths are compared through the labels that an insertion plan
 * gives them, with slot names in square brackets. Further tests cover the links from a slot to the
 * text that may follow it and the errors for templates that cannot be unfolded.
 */
import {
  listGrammarDefinitions,
  REGEX_FLAVORS,
  type SyntaxTemplate,
  type TemplateElement,
} from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { buildInsertionPlan, joinLabel } from "./insertion-plan.ts";
import { compileSyntaxTemplate } from "./template-paths.ts";

const literal = (value: string): TemplateElement => ({ type: "literal", value, consume: true });
const slot = (name: string): TemplateElement => ({ type: "slot", name, canBeEmpty: false });
/**
 * Leaving out the maximum means no upper bound, which then calls for a separator.
 */
const repeat = (
  nodes: TemplateElement[],
  min: number,
  max?: number,
  separator?: string,
): TemplateElement => ({ type: "repeat", nodes, min, max, separator });

/**
 * Each call makes a new syntax object, so the paths cached per object are not shared between
 * tests.
 */
const compile = (...template: TemplateElement[]) =>
  compileSyntaxTemplate({ type: "quantifier", template });

const writeLabels = (...template: TemplateElement[]) =>
  compile(...template).map((path) => joinLabel(buildInsertionPlan(path).labelParts));

// The path without the optional part comes first. A minimum of 2 gives one path whose label shows
// the slot twice, and a maximum of 0 removes the part but keeps the literals around it.
test.each([
  {
    name: "an optional part",
    template: [literal("{"), slot("a"), repeat([literal(","), slot("b")], 0, 1), literal("}")],
    labels: ["{[a]}", "{[a],[b]}"],
  },
  {
    name: "an optional sign",
    template: [literal("["), repeat([literal("^")], 0, 1), { type: "cursor" }, literal("]")],
    labels: ["[]", "[^]"],
  },
  {
    name: "a part that occurs twice at least",
    template: [literal("("), repeat([slot("a")], 2, undefined, ","), literal(")")],
    labels: ["([a],[a])"],
  },
  {
    name: "a part that never occurs",
    template: [literal("("), repeat([slot("a")], 0, 0), literal(")")],
    labels: ["()"],
  },
] satisfies { name: string; template: TemplateElement[]; labels: string[] }[])(
  "unfolds $name",
  ({ template, labels }) => {
    expect(writeLabels(...template)).toEqual(labels);
  },
);

test("a slot knows what may follow it", () => {
  // Skips the first path, "{[a]}", and takes the one that holds the optional part.
  const [, path = []] = compile(
    literal("{"),
    slot("a"),
    repeat([literal(","), slot("b")], 0, 1),
    literal("}"),
  );
  const [first, second] = path.flatMap((node) => (node.type === "slot" ? [node] : []));
  // In this path "," comes next, yet the exit is "}", since the exit looks past optional parts.
  // Offset 1 is the length of the "," before the second slot.
  expect(first).toMatchObject({
    followingLiteral: ",",
    slot: {
      exit: "}",
      continuations: [{ trigger: ",", text: ",", target: { slot: second?.slot, offset: 1 } }],
    },
  });
  expect(second).toMatchObject({ followingLiteral: "}", slot: { exit: "}", continuations: [] } });
});

// In order: a maximum below the minimum, an unbounded repeat without separator, a literal that is
// not optional, and an optional slot with no literal to trigger it.
test.each([
  [[repeat([slot("a")], 2, 1)], "Repeated syntax requires integer bounds with 0 <= min <= max"],
  [[repeat([slot("a")], 1)], "Repeated syntax requires a non-empty separator between occurrences"],
  [[repeat([literal("a")], 1, 1)], "A repeated literal requires bounds 0..1"],
  [
    [slot("a"), repeat([slot("b")], 0, 1)],
    "An optional repeated pattern after a slot requires a leading literal",
  ],
])("a faulty template is reported: %j", (template, message) => {
  expect(() => compile(...template)).toThrow(message);
});

test("every form of every grammar has paths, each with a text of its own", () => {
  for (const flavor of REGEX_FLAVORS) {
    for (const mode of ["regex", "substitution"] as const) {
      const syntaxes: SyntaxTemplate[] = listGrammarDefinitions(mode, flavor).flatMap(
        ({ syntax }) => syntax,
      );
      for (const syntax of syntaxes) {
        const paths = compileSyntaxTemplate(syntax);
        const labels = paths.map((path) => joinLabel(buildInsertionPlan(path).labelParts));
        // An empty label would leave nothing to show for a path, and equal labels would make two
        // paths of one form impossible to tell apart.
        expect(labels).not.toContain("");
        expect(new Set(labels).size).toBe(paths.length);
      }
    }
  }
});
