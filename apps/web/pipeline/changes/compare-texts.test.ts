/*
 * Checks the comparison of two texts by writing its parts down as one short line, which the table
 * of cases can state at a glance. Further tests cover what such a line cannot: very long lines,
 * random texts that must be rebuilt from the parts, and the limit on changed rows.
 */
import { expect, test } from "vitest";
import { compareTexts, type TextComparison } from "./compare-texts.ts";

/** Writes a comparison down: "=" shared lines, "…" those out of view, "-" a line of the input, "+" of the output, [changed] signs. */
function describe({ parts }: TextComparison): string {
  return parts
    .flatMap((part) => {
      if (part.type !== "changed") return (part.type === "collapsed" ? "…" : "=") + part.count;
      const sides = [
        ["-", part.input],
        ["+", part.output],
      ] as const;
      return sides.flatMap(([sign, line]) => {
        if (!line) return [];
        // Without marks the whole line counts as changed, including its break.
        const marks = line.marks ?? [0, line.text.length];
        // Goes from the last mark to the first, so that a bracket put in does not shift the places
        // still to come. With marks 4 and 7, "the old cat" gets "]" at 7 and then "[" at 4. Even
        // places in the list are starts, odd ones ends.
        const text = marks.reduceRight(
          (text, at, index) => text.slice(0, at) + (index % 2 ? "]" : "[") + text.slice(at),
          line.text,
        );
        // A line marked as a whole reads "[b", break, "]" here; the break is taken out to give
        // "[b]".
        return sign + text.trimEnd().replace("\n]", "]");
      });
    })
    .join(" ");
}

// In the case of two changes far apart, ten lines are shared: three stay in view on each side, and
// the remaining four just suffice to be collapsed. At the end of the texts no margin is needed
// after the shared lines, which leaves a gap of one, so all four are shown.
test.each([
  ["a line that was left out", "a\nb\nc\n", "a\nc\n", "=1 -[b] =1"],
  ["duplicates", "a\nb\na\nb\nc\na\n", "a\nb\nc\n", "=2 -[a] -[b] =1 -[a]"],
  [
    "words within lines",
    "the old cat\nx\nan old dog\n",
    "the new cat\nx\nan new dog\n",
    "-the [old] cat +the [new] cat =1 -an [old] dog +an [new] dog",
  ],
  ["lines in another order", "c\na\nb\nd\n", "a\nb\nc\nd\n", "-[c] =2 +[c] =1"],
  [
    "two changes far apart",
    "a\n0\n1\n2\n3\n4\n5\n6\n7\n8\n9\nb\n0\n0\n0\n0\n",
    "0\n1\n2\n3\n4\n5\n6\n7\n8\n9\n0\n0\n0\n0\n",
    "-[a] =3 …4 =3 -[b] =4",
  ],
  // Side by side by chance: neither was made out of the other.
  [
    "similar lines in another order",
    "row 2\nrow 1\nrow 4\nrow 3\n",
    "row 1\nrow 2\nrow 3\nrow 4\n",
    "+[row 1] =1 -[row 1] +[row 3] =1 -[row 3]",
  ],
  ["added lines", "a\nb", "x\na\nb", "+[x] =2"],
  ["a text without anything left", "a\n", "", "-[a]"],
  ["lines that are all there twice", "a\nb\na\nb\n", "b\na\nb\na\n", "-[a] =3 +[a]"],
])("%s", (_, input, output, expected) => {
  expect(describe(compareTexts(input, output))).toBe(expected);
});

test("of a very long line the changes are given, wherever they stand", () => {
  const filler = ".".repeat(20_000);
  const input = `{${filler}"a": "old",${filler}"b": "old"}`;
  const shown = describe(compareTexts(input, input.replaceAll("old", "new")));
  // Each side keeps 100 signs beside a change and "…" for the rest: 101 + 3 + 201 + 3 + 2 = 310,
  // where the whole line has over 40,000.
  expect(shown.length).toBeLessThan(1500);
  expect(shown.replaceAll(/\.+/g, "")).toBe(
    '-…"a": "[old]",…"b": "[old]"} +…"a": "[new]",…"b": "[new]"}',
  );
});

test("a comparison has every line of both texts, in their order", () => {
  // So few different lines make duplicates and moved lines frequent.
  const lines = ["a", "b", "c", "d", ""];
  // A fixed seed gives the same texts in every run, so a failure can be repeated. The products
  // stay far below 2 ** 53 and are exact. The first draw is 337,897 % 12 = 1, a text of one line.
  let seed = 7;
  const draw = (end: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % end;
  };
  const createText = () =>
    Array.from({ length: draw(12) }, () => `${lines[draw(lines.length)]}\n`).join("");
  for (let round = 0; round < 3000; round++) {
    const [input, output] = [createText(), createText()];
    let [left, right] = ["", ""];
    for (const part of compareTexts(input, output).parts) {
      // Shared lines carry no text, only their place in the output. Using that slice for both
      // sides also checks start and end.
      const shared = part.type === "changed" ? "" : output.slice(part.start, part.end);
      left += part.type === "changed" ? (part.input?.text ?? "") : shared;
      right += part.type === "changed" ? (part.output?.text ?? "") : shared;
    }
    expect([left, right]).toEqual([input, output]);
  }
});

test("of very many changes only the first are given", () => {
  // No line is shared, so the texts form a single block of 20,000 changed rows, and the comparison
  // has to stop in the middle of it.
  const lines = Array.from({ length: 20_000 }, (_, index) => `line ${index}\n`);
  const { parts, isCut } = compareTexts(lines.join(""), lines.join("").replaceAll("line", "row"));
  expect([parts.length, isCut]).toEqual([5000, true]);
});
