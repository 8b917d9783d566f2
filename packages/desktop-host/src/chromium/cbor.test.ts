/*
 * Checks the binary form by round trips, and by handwritten bytes with short and eight-byte heads
 * that the encoder never writes for whole numbers.
 */
import { expect, test } from "vitest";
import { decode, encode } from "./cbor.ts";

// 2 ** 31 exceeds a signed 32-bit number and travels as a double; the half character survives
// because such text goes as UTF-16.
test.each([
  0,
  -1,
  300,
  2 ** 31,
  -1.5,
  true,
  false,
  null,
  "text",
  "Straße 😀",
  "half a character: \ud83d",
  Buffer.from([0, 255]),
  [],
  [1, ["two", {}]],
  { id: 1, params: { list: [{ body: Buffer.from("body") }] } },
])("%j comes back as it was", (value) => {
  expect(decode(encode(value))).toEqual(value);
});

test("numbers and texts of every length are read as the browser writes them", () => {
  // { a: 23, b: 24, c: "x" with a length of one byte, d: 65536 with eight bytes }
  const bytes = "bf 6161 17 6162 1818 6163 780178 6164 1b0000000000010000 ff";
  expect(decode(Buffer.from(bytes.replaceAll(" ", ""), "hex"))).toEqual({
    a: 23,
    b: 24,
    c: "x",
    d: 65536,
  });
});

test("what is not there is left out, as the browser refuses it", () => {
  expect(decode(encode({ id: 1, sessionId: undefined }))).toEqual({ id: 1 });
});
