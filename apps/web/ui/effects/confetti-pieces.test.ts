/*
 * Pins sample pieces to exact values, which rest on the seed and on the order in which the numbers
 * are drawn.
 */
import { expect, test } from "vitest";
import { createConfettiPieces } from "./confetti-pieces.ts";

test("every burst has the same pieces", () => {
  const pieces = createConfettiPieces();
  expect(pieces).toHaveLength(128);
  expect(pieces[0]).toMatchObject({
    "--confetti-color": "var(--color-secondary-orange)",
    "--confetti-left": "38.64%",
    "--confetti-width": "7.9px",
    "--confetti-height": "11.0px",
    "--confetti-border-radius": "2.2px",
    "--confetti-opacity": "0.97",
    "--confetti-scale-y-a": "1",
  });
  expect(pieces[1]).toMatchObject({ "--confetti-width": "11.0px", "--confetti-height": "6.7px" });
  const firstCircle = pieces.find((piece) => piece["--confetti-border-radius"] === "50%");
  // Compares identity, not content, so it also proves that neither of the two pieces before it is
  // a circle.
  expect(firstCircle).toBe(pieces[2]);
  expect(firstCircle).toMatchObject({ "--confetti-width": "6.1px", "--confetti-height": "6.1px" });
});
