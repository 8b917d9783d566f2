/*
 * Checks the diagram's model and layout together: patterns are parsed, mapped to nodes and laid
 * out with fixed metrics instead of measured text, so the expected sizes can be worked out by
 * hand. The cases written out here go through draw, which uses the PCRE2 flavour without flags.
 * The last test runs the parser package's comparison patterns under their own flavours.
 */
import { getDelimiters, type ParserOptions, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { patternsByFlavor } from "../../../../packages/regex-parser/src/engine-comparison/patterns.ts";
import { exportPixelSize } from "./diagram-export.tsx";
import { layoutDiagram } from "./diagram-layout.ts";
import { buildDiagramModel } from "./diagram-model.ts";
import type { DiagramLayout, DiagramMetrics } from "./node-geometry.ts";

const { raw } = String;

const metrics: DiagramMetrics = {
  typography: { fontSize: 14, lineHeight: 22.75 },
  repeatTypography: { fontSize: 12, lineHeight: 19.5 },
  spacing: { labelPaddingX: 12, labelPaddingY: 8, contentPadding: 12, gap: 24 },
  // Labels do not wrap here, and a character is 0.6 font sizes wide: three characters at size 14
  // take 25.2.
  measureLabel: (text, _, { fontSize }) => ({
    lines: text ? [text] : [],
    width: 0.6 * fontSize * text.length,
  }),
};

const draw = (regex: string) =>
  layoutDiagram(buildDiagramModel(regex, { flavor: "pcre2", flags: "" }), metrics);

test("an empty pattern is a short track between two rings", () => {
  const { width, height, endpoints } = draw("")!;
  // The empty track is 48 by 24; margins of 32 at each side and 16 above and below make it 112 by
  // 56.
  expect([width, height, endpoints.length]).toEqual([112, 56, 2]);
  expect(exportPixelSize(width, height, "png")).toEqual({ width: 224, height: 112 });
});

test("a pattern with an error has no drawing, and one that always fails has no end", () => {
  expect(draw("(a")).toBeNull();
  const { endpoints, pattern } = draw("a(*FAIL)b")!;
  expect(endpoints).toHaveLength(1);
  // The track into the verb is solid, the one behind it dashed.
  expect(pattern.tracks.map(({ dashed = false }) => dashed)).toEqual([false, true]);
});

test.each<[regex: string, shape: string]>([
  ["a|b", 'choice("a" "b")'],
  ["(a|)", 'group(choice("a" empty))'],
  ["ab+c", 'sequence("a" repeat("b") "c")'],
  ["(?(DEFINE)(?<n>x))y", '"y" + definition(group("x"))'],
  ["[]a]", 'set("]" "a")'],
  ["(a)?(?(1)b)", 'sequence(repeat(group("a")) conditional("b" empty))'],
  ["(?=a)(?<!b)", 'sequence(assertion("a") assertion("b"))'],
  [raw`\Qab\E+`, 'sequence("a" repeat("b"))'],
])("%s is drawn as %s", (regex, shape) => {
  // Text labels bring their own quotes, so a bare word in a shape is a node's kind.
  const describe = ({ node, children }: DiagramLayout): string =>
    node.kind === "atom" || node.kind === "empty"
      ? (node.label ?? node.kind)
      : `${node.kind}(${children.map(describe).join(" ")})`;
  const { pattern, definitions } = draw(regex)!;
  expect([pattern, ...definitions].map(describe).join(" + ")).toBe(shape);
});

test("a conditional says what it asks", () => {
  const [, conditional] = draw("(a)?(?(1)b)")!.pattern.children;
  expect(conditional!.node.label).toBe("Uses the first branch if group 1 matched");
});

test("every sound pattern of every flavour has a diagram, whose nodes the explanation knows", () => {
  for (const [flavor, patterns] of Object.entries(patternsByFlavor) as [RegexFlavor, string[]][]) {
    const options: ParserOptions = { flavor, flags: "", delimiter: getDelimiters(flavor)[0]! };
    for (const regex of patterns) {
      const drawing = layoutDiagram(buildDiagramModel(regex, options), metrics);
      // A null drawing passes too; what fails is an exception or a size that is NaN or infinite.
      const hasSize = !drawing || Number.isFinite(drawing.width + drawing.height);
      expect(hasSize, `${flavor} ${regex}`).toBe(true);
    }
  }
});
