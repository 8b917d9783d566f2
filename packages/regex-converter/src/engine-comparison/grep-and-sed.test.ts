/*
 * Checks conversions to basic patterns against the real grep and sed, going through the same
 * comparison twice. The first pass records each basic pattern with its line as a job and answers
 * with no findings. One shell then runs the recorded jobs, and the second pass looks up their
 * results. Both passes must ask for the same pairs, since one that was not recorded gets an empty
 * text instead of findings.
 */
import { spawnSync } from "node:child_process";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import type { PatternText } from "../records.ts";
import { compareConversions } from "./compare-conversions.ts";
import { type Findings, loadEngines, type RunPattern } from "./engine-runs.ts";
import { readTestPatterns } from "./test-patterns.ts";

const runEngine = await loadEngines();

interface Job {
  regex: string;
  ignoresCase: boolean;
  line: string;
}

/** Runs both tools for each job; one shell starts them all, as this process is too large to start many. */
const script = String.raw`
while IFS= read -r -d '' option && IFS= read -r -d '' regex && IFS= read -r -d '' line; do
  printf %s "$line" | grep "-ob$option" -e "$regex" 2>&1
  printf '\0'
  printf %s "$line" | sed -e $'s\x01'"$regex"$'\x01\x02&\x03\x01g'"$option" 2>&1
  printf '\0'
done`;

function runTools(jobs: readonly Job[]): Findings[] {
  // Each field ends with a NUL, in the order in which the script reads them; an empty option still
  // takes its place, so the fields behind it don't shift.
  const input = jobs
    .flatMap(({ regex, ignoresCase, line }) => [ignoresCase ? "i" : "", regex, line])
    .map((text) => `${text}\0`)
    .join("");
  const env = { ...process.env, LC_ALL: "C.UTF-8" };
  const { stdout } = spawnSync("bash", ["-c", script], { input, env, encoding: "utf8" });
  // Two outputs belong to each job: for index 3, grep's is at 6 and sed's at 7.
  const outputs = stdout.split("\0");
  return jobs.map(({ line }, index) =>
    readFindings(line, outputs[2 * index] ?? "", outputs[2 * index + 1] ?? ""),
  );
}

/** The places that grep has found in a line, when sed has replaced the same ones. */
function readFindings(line: string, found: string, replaced: string): Findings {
  const matches = found.split("\n").flatMap((each) => {
    const [, offset, text = ""] = /^(\d+):(.*)$/.exec(each) ?? [];
    if (offset === undefined) return [];
    // grep counts bytes, but strings count UTF-16 units: in "éb" the b has offset 2, and decoding
    // the two bytes before it gives a start of 1.
    const start = Buffer.from(line).subarray(0, Number(offset)).toString().length;
    return { start, end: start + text.length };
  });
  // Marking from the last match to the first keeps the earlier offsets valid.
  const marked = matches.reduceRight(
    (text, { start, end }) =>
      `${text.slice(0, start)}\x02${text.slice(start, end)}\x03${text.slice(end)}`,
    line,
  );
  // sed marks empty matches too, which grep -o leaves out: x* turns "ab" into bare pairs of marks
  // around both letters, and without them "ab" is left.
  return replaced.replaceAll("\x02\x03", "") === marked
    ? matches.map(({ start, end }) => new Map([[0, `${start}-${end}`]]))
    : `grep: ${found}, sed: ${replaced}`;
}

test("grep and sed find the same wherever a conversion to basic patterns is called exact", () => {
  const patterns = readTestPatterns().flatMap((pattern) =>
    // Lines are all that they know.
    pattern.testStrings
      .filter((text) => !/[\r\n]/.test(text))
      .slice(0, 2)
      .map((text) => ({
        ...pattern,
        flags: pattern.flags.replace(/g?$/, "g"),
        testStrings: [text],
      })),
  );
  const compare = (runTarget: RunPattern) => {
    const run: RunPattern = (pattern, text) => {
      if (pattern.flavor === "posix_bre") return runTarget(pattern, text);
      const findings = runEngine(pattern, text);
      // The tools only tell of whole matches.
      return typeof findings === "string"
        ? findings
        : findings.map((groups) => new Map([[0, groups.get(0) ?? ""]]));
    };
    const isWanted = (_: number, target: RegexFlavor) => target === "posix_bre";
    return compareConversions(patterns, run, "loose", isWanted).differences;
  };

  const jobs = new Map<string, Job>();
  const getKey = ({ regex, flags }: PatternText, line: string) => [flags, regex, line].join("\0");
  compare((pattern, line) => {
    const { regex, flags } = pattern;
    jobs.set(getKey(pattern, line), { regex, ignoresCase: flags.includes("i"), line });
    return [];
  });
  const findings = runTools([...jobs.values()]);
  // Keys and values of a Map come in the same order, so each index leads back to its job.
  const findingsByKey = new Map([...jobs.keys()].map((key, index) => [key, findings[index]]));
  const differences = compare((pattern, line) => findingsByKey.get(getKey(pattern, line)) ?? "");
  expect(differences).toEqual([]);
  // Without this, a run that compares next to nothing would pass.
  expect(jobs.size).toBeGreaterThan(300);
}, 120_000);
