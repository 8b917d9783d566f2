import { REGEX_FLAVORS, type RegexFlavor } from "@sievelab/regex-parser";
import { convertRegex } from "./src/index.ts";

const everyday = "^(?<user>[\\w.+-]+)@(?<host>(?:[a-z\\d-]+\\.)+[a-z]{2,})\\s*$";
const unit = "(?:ab+|[c-e]{2}+)\\h";

/** Milliseconds of a run, the best of many. */
function time(run: () => unknown, rounds: number): number {
  let best = Number.POSITIVE_INFINITY;
  for (let round = 0; round < rounds; round++) {
    const start = performance.now();
    run();
    best = Math.min(best, performance.now() - start);
  }
  return best;
}

/** Tells whether an everyday pattern is converted at once, and a long one in a time that its length explains. */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  const convert = (regex: string, targetFlavor: RegexFlavor) =>
    convertRegex({ regex, flags: "gi", sourceFlavor: "pcre2" }, { targetFlavor });
  const everydayTime = Math.max(
    ...REGEX_FLAVORS.map((target) => time(() => convert(everyday, target), 100)),
  );
  const short = time(() => convert(unit.repeat(20), "python"), 20);
  const long = time(() => convert(unit.repeat(200), "python"), 10);
  return [
    {
      name: "an everyday pattern",
      ratio: everydayTime / 5,
      note: `${everydayTime.toFixed(2)} ms for the slowest target by the goal of 5 ms`,
    },
    {
      name: "one long pattern by ten of a tenth of its length",
      ratio: long / (10 * short),
      note: `1 is linear; ${long.toFixed(1)} ms for ${unit.length * 200} characters`,
    },
  ];
}
