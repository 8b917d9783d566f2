/*
 * Measures in a real page whether text contrasts enough with its ground. A list of ink and ground
 * variables is built here and handed to the page, which paints each pair on a one-pixel canvas
 * under every listed theme and scheme, and returns the pairs that fall short.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

/** Each: an ink, and the grounds that it may stand on, from the bottom up. */
type Pair = [ink: string, ...grounds: string[]];

const surfaces = ["surface", "surface-field", "surface-raised"];
const tokens = [
  "group-0",
  "group-1",
  "group-2",
  "group-3",
  "group-4",
  "meta",
  "quote",
  "escaped-string",
  "char-class",
  "inline-modifiers",
  "verb",
  "subpattern-reference",
  "backreference",
  "comment",
  "error",
];
const inks = [
  "text",
  "text-dimmed",
  "primary-action-blue",
  "secondary-green",
  "secondary-orange",
  "secondary-red",
];

/**
 * The first ground of each pair has to be opaque, because the canvas is not cleared between
 * measurements; tints such as `--color-hover` come after it.
 */
const pairs: Pair[] = [
  ...["window", ...surfaces].flatMap((surface): Pair[] => [
    ...["text", "text-dimmed"].map((ink): Pair => [`--color-${ink}`, `--color-${surface}`]),
    ["--color-text", `--color-${surface}`, "--color-pressed"],
  ]),
  ...surfaces.flatMap((surface) =>
    inks.map((ink): Pair => [`--color-${ink}`, `--color-${surface}`]),
  ),
  ...surfaces.flatMap((surface): Pair[] => [
    ["--color-text-dimmed", `--color-${surface}`, "--color-hover"],
    ["--color-primary-action-blue", `--color-${surface}`, "--color-action-tint"],
  ]),
  ["--color-on-fill", "--color-action-fill"],
  ["--color-on-fill", "--color-danger-fill"],
  ...tokens.flatMap((token) =>
    surfaces.map(
      (surface): Pair => [
        `--token-${token}-color`,
        `--color-${surface}`,
        `--token-${token}-background`,
      ],
    ),
  ),
  ...[0, 1, 2, 3, 4, 5, 6].flatMap((group): Pair[] => [
    ["--color-text", `--match-group-${group}-fill`],
    ["--color-text", `--match-group-${group}-alt-fill`],
  ]),
];

test("text can be read on its ground in every colour scheme and theme", async () => {
  const page = await openModulePage();
  // This function runs in the page and cannot see the test's variables, so the pairs go in as an
  // argument.
  const weak = await page.evaluate(async (allPairs) => {
    const { dataset } = document.documentElement;
    const canvas = new OffscreenCanvas(1, 1).getContext("2d", { willReadFrequently: true })!;
    const probe = document.body.appendChild(document.createElement("i"));

    /** Paints one colour over the others, as the page would, and gives the light that comes back. */
    function getLuminance(layers: string[]): number {
      for (const layer of layers) {
        probe.style.color = "transparent";
        // A variable without a value paints nothing: a missing token background leaves the surface
        // as it is, while a missing ink gives a ratio of 1 and is reported.
        probe.style.color = `var(${layer}, transparent)`;
        canvas.fillStyle = getComputedStyle(probe).color;
        canvas.fillRect(0, 0, 1, 1);
      }
      // Undoes the sRGB curve, since luminance is a weighted sum of linear light.
      const [red = 0, green = 0, blue = 0] = [...canvas.getImageData(0, 0, 1, 1).data]
        .map((value) => value / 255)
        .map((value) => (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4));
      // The weights add up to 1, so white gives 1 and black 0.
      return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
    }

    const found: string[] = [];
    for (const theme of ["light", "dark"]) {
      for (const scheme of ["default", "original", "graphite", "neon", "voltage", "prism"]) {
        Object.assign(dataset, { theme, regexColors: scheme, matchColors: scheme });
        for (const [ink, ...grounds] of allPairs) {
          // The ink is painted over its grounds, so a translucent one counts as it blends. Sorting
          // puts the lighter value first, whether the ink is light or dark.
          const light = [getLuminance(grounds), getLuminance([...grounds, ink])].sort(
            (a, b) => b - a,
          );
          const ratio = (light[0]! + 0.05) / (light[1]! + 0.05);
          // WCAG asks for 4.5 for text of normal size; black on white has 1.05 / 0.05 = 21.
          if (ratio < 4.5) {
            found.push(
              `${theme} ${scheme}: ${ink} on ${grounds.join(" + ")} is ${ratio.toFixed(2)}`,
            );
          }
        }
      }
    }
    return found;
  }, pairs);
  // Comparing the whole list makes a failure name every weak pair at once.
  expect(weak).toEqual([]);
});
