/*
 * Compares conversions to extended and basic patterns with what grep, sed and, for some jobs, gawk
 * find. For each of the two flavours a first pass collects the patterns and lines that the tools
 * are to run, and a second pass compares their results. Between the passes one shell runs the
 * whole batch and returns four outputs for each job. grep's offsets become the findings, provided
 * that the other outputs agree with them; otherwise a text with all outputs takes their place.
 */
import { spawnSync } from "node:child_process";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import type { PatternText } from "../records.ts";
import { compareConversions } from "./compare-conversions.ts";
import { type Findings, loadEngines, type RunPattern } from "./engine-runs.ts";
import { readTestPatterns } from "./test-patterns.ts";

const runEngine = await loadEngines();

interface Job extends PatternText {
  line: string;
}

/** Runs the tools for each job; one shell starts them all, as this process is too large to start many. */
const script = String.raw`
export LC_ALL=C.UTF-8
while IFS= read -r -d '' options && IFS= read -r -d '' regex && IFS= read -r -d '' line; do
  case=$([[ $options == *i* ]] && printf i)
  extended=$([[ $options == *E* ]] && printf -- -E)
  printf %s "$line" | grep "-ob$options" -e "$regex" 2>&1
  printf '\0'
  # Letters that only one of two locales knows tell nothing.
  [[ $line$regex == *[^\ -~]* ]] || printf %s "$line" | LC_ALL=C grep "-ob$options" -e "$regex" 2>&1
  printf '\0'
  printf %s "$line" | sed $extended -e $'s\x01'"$regex"$'\x01\x02&\x03\x01g'"$case" 2>&1
  printf '\0'
  [[ ! $extended || $case ]] || ! command -v gawk > /dev/null ||
    printf %s "$line" | regex=$regex gawk -v ORS= '{ gsub(ENVIRON["regex"], "\x02&\x03") } 1' 2> /dev/null ||
    printf failed
  printf '\0'
done`;

function runTools(jobs: readonly Job[]): Findings[] {
  // The letters go straight into grep's options, so an extended pattern that ignores case runs
  // with -obEi, and the script derives the options of sed from them. A basic pattern that heeds
  // case sends an empty field, which still has to be there.
  const input = jobs
    .flatMap(({ flavor, regex, flags, line }) => [
      (flavor === "posix_ere" ? "E" : "") + (flags.includes("i") ? "i" : ""),
      regex,
      line,
    ])
    .map((text) => `${text}\0`)
    .join("");
  // spawnSync stops the shell when its output outgrows maxBuffer; 1 << 26 allows 64 MiB.
  const { stdout } = spawnSync("bash", ["-c", script], {
    input,
    encoding: "utf8",
    maxBuffer: 1 << 26,
  });
  // The script ends an output with a NUL even where it skips a tool, which keeps the groups of
  // four aligned: index 2 takes the outputs 8 to 11.
  const outputs = stdout.split("\0");
  return jobs.map(({ line }, index) => readFindings(line, outputs.slice(4 * index, 4 * index + 4)));
}

/** The places that grep has found in a line, when the others have found or replaced the same ones. */
function readFindings(line: string, [found = "", ...others]: readonly string[]): Findings {
  const matches = found.split("\n").flatMap((each) => {
    const [, offset, text = ""] = /^(\d+):(.*)$/.exec(each) ?? [];
    if (offset === undefined) return [];
    // The offset is in bytes and has to become an index of the string: behind "😀", which takes
    // four bytes, a match starts at 2.
    const start = Buffer.from(line).subarray(0, Number(offset)).toString().length;
    return { start, end: start + text.length };
  });
  // Inserting marks from the end leaves the places of earlier matches where they were.
  const marked = matches.reduceRight(
    (text, { start, end }) =>
      `${text.slice(0, start)}\x02${text.slice(start, end)}\x03${text.slice(end)}`,
    line,
  );
  // A skipped tool leaves an empty output, as gawk does for basic patterns or ignored case. The
  // second grep prints offsets like the first, while sed and gawk print the marked line, with
  // additional marks for empty matches. When gawk fails, the word "failed" stands behind what it
  // printed and brings the difference to light.
  const isSame = (output: string) =>
    output === "" || output === found || output.replaceAll("\x02\x03", "") === marked;
  return others.every(isSame)
    ? matches.map(({ start, end }) => new Map([[0, `${start}-${end}`]]))
    : `grep: ${found}, others: ${others.join(", ")}`;
}

test.each(["posix_ere", "posix_bre"] as const)(
  "the tools find the same wherever a conversion to %s is called exact",
  (flavor) => {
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
      // Patterns of the tested flavour go to the tools, be they source or target; the rest run in
      // their own engines.
      const run: RunPattern = (pattern, text) => {
        if (pattern.flavor === flavor) return runTarget(pattern, text);
        const findings = runEngine(pattern, text);
        // The tools only tell of whole matches.
        return typeof findings === "string"
          ? findings
          : findings.map((groups) => new Map([[0, groups.get(0) ?? ""]]));
      };
      const isWanted = (_: number, target: RegexFlavor) => target === flavor;
      return compareConversions(patterns, run, "loose", isWanted).differences;
    };

    const jobs = new Map<string, Job>();
    // The flavour can stay out of the key, as each test collects patterns of one flavour.
    const getKey = ({ regex, flags }: PatternText, line: string) => [flags, regex, line].join("\0");
    compare((pattern, line) => {
      jobs.set(getKey(pattern, line), { ...pattern, line });
      return [];
    });
    const findings = runTools([...jobs.values()]);
    const findingsByKey = new Map([...jobs.keys()].map((key, index) => [key, findings[index]]));
    const differences = compare((pattern, line) => findingsByKey.get(getKey(pattern, line)) ?? "");
    expect(differences).toEqual([]);
    expect(jobs.size).toBeGreaterThan(300);
  },
  120_000,
);
