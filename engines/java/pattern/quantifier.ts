/*
 * Reads the quantifier behind a node, if there is one, and wraps the node in a repeat. The bounds
 * come first, from a sign or from braces, and a further `?` or `+` then sets the mode.
 */
import { type Node, type RepeatMode, UNBOUNDED } from "./node.ts";
import type { PatternReader } from "./pattern-reader.ts";

interface Bounds {
  readonly min: number;
  readonly max: number;
}

/** The node, repeated as the quantifier behind it says, if there is one. */
export function readQuantified(body: Node, reader: PatternReader): Node {
  const bounds = readBounds(reader);
  if (!bounds) return body;
  let mode: RepeatMode = "greedy";
  const suffix = String.fromCodePoint(reader.peek());
  if (suffix === "?") mode = "lazy";
  else if (suffix === "+") mode = "possessive";
  if (mode !== "greedy") reader.next();
  return { kind: "repeat", body, ...bounds, mode };
}

const SIGNS: ReadonlyMap<string, Bounds> = new Map([
  ["?", { min: 0, max: 1 }],
  ["*", { min: 0, max: UNBOUNDED }],
  ["+", { min: 1, max: UNBOUNDED }],
]);

function readBounds(reader: PatternReader): Bounds | undefined {
  const sign = String.fromCodePoint(reader.peek());
  if (sign === "{") return readBraces(reader);
  const bounds = SIGNS.get(sign);
  if (bounds) reader.next();
  return bounds;
}

function readBraces(reader: PatternReader): Bounds {
  // `move` skips no blanks, so a digit must follow the brace directly even with COMMENTS; `{,3}`
  // is rejected too.
  reader.move(1);
  if (!isDigit(reader.at(0))) throw reader.errorAhead("Illegal repetition");
  const min = readNumber(reader);
  let max = min;
  // `{2}` gives 2 to 2, `{2,}` has no upper bound, and `{2,5}` gives 2 to 5.
  if (reader.peek() === 0x2c) max = reader.next() === 0x7d ? UNBOUNDED : readNumber(reader);
  if (reader.peek() !== 0x7d) throw reader.errorAhead("Unclosed counted closure");
  if (max < min) throw reader.errorAhead("Illegal repetition range");
  reader.next();
  return { min, max };
}

/**
 * Gives 0 if there is no digit; in `{2,x}` the check for the closing brace then fails.
 */
function readNumber(reader: PatternReader): number {
  let value = 0;
  for (let next = reader.peek(); isDigit(next); next = reader.next()) {
    value = value * 10 + next - 0x30;
    // Checked at each digit, so the value stays exact. 2147483647 itself passes and equals
    // `UNBOUNDED`, so `{2,2147483647}` means the same as `{2,}`.
    if (value > UNBOUNDED) throw reader.errorAhead("Illegal repetition range");
  }
  return value;
}

function isDigit(codePoint: number): boolean {
  return codePoint >= 0x30 && codePoint <= 0x39;
}
