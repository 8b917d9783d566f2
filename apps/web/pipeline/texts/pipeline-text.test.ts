/*
 * Checks that texts survive packing and compression unchanged, byte order marks and lone
 * surrogates included.
 */
import { expect, test } from "vitest";
import { compressText, packText, unpackText } from "./pipeline-text.ts";

/**
 * 24 code units times 20,000 make 480,000, above the 250,000 up to which a text stays a plain
 * string.
 */
const log = "10.0.0.1 - - GET / 200\r\n".repeat(20_000);

test.each([
  ["a short text", "\ufeffa\ud83d"],
  ["a log", log],
  ["a byte order mark and signs of several bytes", `\ufeff${log}é→🙂`],
  ["a lone surrogate", `${log}🙂\ud83d`],
])("%s comes back as it was, also compressed", async (_, text) => {
  const packed = packText(text);
  expect((await unpackText(packed)) === text).toBe(true);
  // The short text ends here: a plain string has no bytes to compress.
  if (typeof packed === "string") return;
  const compressed = await compressText(packed);
  expect(compressed.bytes.length).toBeLessThan(packed.bytes.length / 10);
  expect((await unpackText(compressed)) === text).toBe(true);
});
