/*
 * Checks which string joinLine makes of pieces that stand at given places. Each row of the table
 * holds a name, the pieces in the order of painting and the expected text. The helper moves along
 * one level line, so painting order and place part only where a negative gap steps back. Texts
 * without Latin letters or marks must also come out the same when their pieces arrive in reverse.
 */
import { expect, test } from "vitest";
import { joinLine } from "./join-line.ts";

/** A line painted from the left: each piece stands where the last one ended, a number is a gap. */
function paint(...parts: (string | number)[]) {
  const pieces = [];
  let left = 50;
  for (const part of parts) {
    // Six units for each character: "word" runs from 50 to 74, and after a gap of -20 "note"
    // starts at 54, 20 units back.
    const width = typeof part === "number" ? part : 6 * part.length;
    if (typeof part === "string") {
      const dir = /[א-ת\u0621-\u06ff]/.test(part) ? "rtl" : "ltr";
      // Only the scale, the slope and the left edge of the transform matter to joinLine. With a
      // height of 12, a gap above 1.8 becomes a space and a step back counts above 9, so the
      // accent's -6 changes nothing.
      pieces.push({ str: part, dir, transform: [12, 0, 0, 12, left, 700], width, height: 12 });
    }
    left += width;
  }
  return pieces;
}

test.each([
  ["Latin letters stay as they come", paint("b", 40, "a"), "ba"],
  ["accents over letters", paint("sch", "¨", -6, "o", "n"), "sch¨on"],
  [
    "signs of another font, painted last",
    paint("Save as", 16, "then close", 3, "it", -88, "✓", 79, "."),
    "Save as ✓ then close it.",
  ],
  ["what is painted over the line", paint("word", -20, "note"), "word note"],
  ["Hebrew words", paint(".", "עולם", " ", "שלום"), "שלום עולם."],
  ["single letters in the shape of their place", paint("ﻲ", "ﺑ", "ﺮ", "ﻋ"), "عربي"],
  ["a letter that is two", paint("ﻻ"), "لا"],
  ["two letters that were one", paint("اإلجمالي", " ", "إال", " ", "إلى"), "إلى إلا الإجمالي"],
  [
    "numbers and Latin words in between",
    paint("עברית", " ", "a", " ", "PDF", " ", "42", "%", " ", "זה"),
    "זה a PDF 42% עברית",
  ],
  [
    "Hebrew in a Latin line",
    paint("They say", " ", "עולם", " ", "שלום", " ", "aloud"),
    "They say שלום עולם aloud",
  ],
  ["numbers one after the other", paint(".1950 1948", " ", "בשנים"), "בשנים 1948 1950."],
  ["a marked Hebrew word in a Latin line", paint("say", " ", "לָךְ", " ", "too"), "say לָךְ too"],
  ["a price and a percentage", paint("20%", " ", "$5", " ", "מחיר"), "מחיר $5 20%"],
  ["a sum", paint("2 + 1", " ", "סכום"), "סכום 1 + 2"],
  ["a telephone number", paint("+49 30 123", " ", "טלפון:"), "טלפון: +49 30 123"],
  [
    "more Latin than Hebrew letters between Hebrew words",
    paint("מאפשר", " ", "Visual Studio (beta) 2", " ", "המודול"),
    "המודול Visual Studio (beta) 2 מאפשר",
  ],
  [
    "a Latin word in brackets behind a number",
    paint("(", "PDF", ")", " ", "2.0", " ", "גרסה"),
    "גרסה 2.0 (PDF)",
  ],
  [
    "a web address at the end of a line",
    paint("info@example.org", " ", "דואר:", " ", "טלפון"),
    "טלפון דואר: info@example.org",
  ],
  [
    "marks without a width",
    [...paint("ﺪ"), { ...paint("ّ")[0]!, width: 0 }, ...paint(6, "ﻤ")],
    "مّد",
  ],
  ["gaps", paint("עולם", 3, "שלום", 3, "42"), "42 שלום עולם"],
  ["brackets as they look", paint("(", "עולם", ")", " ", "שלום"), "שלום (עולם)"],
  ["a bracket without a partner", paint("טקסט", " ", "(", "א"), "א) טקסט"],
  ["the same as it is meant", paint("טקסט", " ", ")", "א"), "א) טקסט"],
  ["brackets as they are meant", paint(")", "עולם", "(", " ", "שלום"), "שלום (עולם)"],
])("a line of a PDF file is put in order: %s", (_, pieces, text) => {
  expect(joinLine(pieces)).toBe(text);
  // Other programs write the words down as they are read.
  if (/^[^a-z\p{M}]*$/iu.test(text)) expect(joinLine(pieces.toReversed())).toBe(text);
});

test("a line that is painted upwards stays as it comes", () => {
  const [first, second] = paint("עולם", "שלום");
  // A quarter turn puts 0 where joinLine wants a positive scale and 12 where it wants no slope. It
  // then returns the pieces as painted, although they are Hebrew.
  const turned = [first!, second!].map((piece) => ({
    ...piece,
    transform: [0, 12, -12, 0, 50, 70],
  }));
  expect(joinLine(turned)).toBe("עולםשלום");
});
