import { execFileSync } from "node:child_process";
import { join } from "node:path";
import {
  type Comparison,
  compareInTurns,
  type Measurement,
  measure,
} from "../shared/bench-comparison.ts";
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

/** Compares finding all matches in a megabyte, and storing their groups, with the machine's own Java. */
export async function bench(): Promise<Comparison[]> {
  return compareInTurns(
    Object.keys(PATTERNS),
    { name: "Java", run: runEngine },
    { name: "a warm JVM", run: runJava },
  );
}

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
  return Object.values(PATTERNS).map((pattern) =>
    measure(() => javaMatches(pattern, text, MULTILINE, true)[1], ROUNDS),
  );
}
