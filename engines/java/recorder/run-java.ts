import { spawnSync } from "node:child_process";
import { fileURLToPath } from "node:url";
import type { Case } from "./generate-cases.ts";

/** What the real Java makes of a case. */
export interface Answer {
  /** The pattern was rejected: Java's message and index. */
  error?: [message: string, index: number];
  /** Start and end of each group of each match. */
  offsets?: number[];
  /** The text with all matches replaced, or only the first. */
  all?: string;
  first?: string;
  /** The replacement was rejected. */
  replaceThrows?: string;
  /** Java failed by itself. */
  compileThrows?: string;
  matchThrows?: string;
  stackOverflow?: true;
}

const recorder = fileURLToPath(new URL("Recorder.java", import.meta.url));

/** Puts the cases to the `java` of this machine, which should be Java 17. */
export function runJava(cases: readonly Case[]): Answer[] {
  const escapeUnits = (text: string) =>
    text.replace(/[^ -~]|\\/g, (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, "0")}`);
  const lines = cases.map(({ flags, pattern, text, replacement }) =>
    [flags, ...[pattern, text, replacement].map(escapeUnits)].join("\t"),
  );
  const { status, stdout, stderr } = spawnSync("java", ["-Xss8m", recorder], {
    input: `${lines.join("\n")}\n`,
    encoding: "utf8",
    maxBuffer: 2 ** 30,
  });
  if (status !== 0) throw new Error(`java failed:\n${stderr}`);
  return stdout
    .trimEnd()
    .split("\n")
    .map((line): Answer => JSON.parse(line));
}
