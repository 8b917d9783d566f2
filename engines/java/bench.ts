import { execFileSync } from "node:child_process";
import { join } from "node:path";
import { javaMatches } from "./index.ts";

const ROUNDS = 15;
const MULTILINE = 8;

const TEXT =
  'The quick brown fox jumps over 12 lazy dogs, on 2024-05-17; mail john.doe@home.example.com or say "hi \\" ho"!';
const REPEAT = Math.ceil(2 ** 20 / (TEXT.length + 1));

const PATTERNS = {
  words: "\\w+",
  "dates with three groups": "(\\d{4})-(\\d{2})-(\\d{2})",
  "mail addresses": "\\b[\\w.+-]+@[\\w-]+\\.[\\w.]+\\b",
  quotations: '"([^"\\\\]|\\\\.)*"',
  "lines with a word": "^.*(?:fox|cat).*$",
};

interface Measurement {
  matches: number;
  time: number;
}

/** Compares finding all matches in a megabyte, and storing their groups, with the machine's own Java. */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  // In turns, so that a busy moment of the machine hits both.
  const turns = [0, 1, 2].map(() => ({ native: runJava(), ours: runEngine() }));
  return Object.keys(PATTERNS).map((title, index) => {
    const native = turns.map((turn) => turn.native[index]!);
    const ours = turns.map((turn) => turn.ours[index]!);
    if (native[0]!.matches !== ours[0]!.matches) {
      throw new Error(`Java, ${title}: the engine and the real Java differ in their matches`);
    }
    return {
      name: `Java: ${title}`,
      ratio: fastest(ours) / fastest(native),
      note: "time of our engine by that of a warm JVM",
    };
  });
}

const fastest = (measurements: Measurement[]) => Math.min(...measurements.map(({ time }) => time));

function runJava(): Measurement[] {
  const input = Object.values(PATTERNS)
    .map((pattern) => `${[pattern, TEXT, REPEAT].join("\t")}\n`)
    .join("");
  const output = execFileSync("java", [join(import.meta.dirname, "Bench.java")], { input });
  return output
    .toString()
    .trimEnd()
    .split("\n")
    .map((line) => {
      const [matches = 0, time = 0] = line.split(" ").map(Number);
      return { matches, time };
    });
}

function runEngine(): Measurement[] {
  const text = `${TEXT}\n`.repeat(REPEAT);
  return Object.values(PATTERNS).map((pattern) => {
    let best: Measurement = { matches: 0, time: Number.POSITIVE_INFINITY };
    for (let round = 0; round < ROUNDS; round++) {
      const start = performance.now();
      const [, matches] = javaMatches(pattern, text, MULTILINE, true);
      const time = performance.now() - start;
      if (time < best.time) best = { matches, time };
    }
    return best;
  });
}
