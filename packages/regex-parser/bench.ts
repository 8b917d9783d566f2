import { parseRegex, type RegexFlavor } from "./src/index.ts";

const everyday = "^(?<user>[\\w.+-]+)@(?<host>(?:[a-z\\d-]+\\.)+[a-z]{2,})$";
const unit = "(?:ab+|[c-e]{2})\\d";
const flavors = ["pcre2", "javascript", "python"] as const;

/**
 * Milliseconds to parse all of the patterns, the best of many rounds.
 *
 * The results are kept until the round ends, as the editor keeps its last one: most of the work in a long pattern is the
 * memory that it takes.
 */
function timeParse(patterns: readonly string[], flavor: RegexFlavor, rounds: number): number {
  let best = Number.POSITIVE_INFINITY;
  for (let round = 0; round < rounds; round++) {
    const start = performance.now();
    // A fresh options record keeps the parser from remembering.
    const results = patterns.map((pattern) => parseRegex(pattern, { flavor, flags: "" }));
    if (results.length > 0) best = Math.min(best, performance.now() - start);
  }
  return best;
}

/** Tells whether parsing stays quick on everyday patterns, and linear in a pattern's length. */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  return flavors.flatMap((flavor) => {
    const pattern = flavor === "python" ? everyday.replaceAll("(?<", "(?P<") : everyday;
    const one = timeParse(Array(100).fill(pattern), flavor, 60) / 100;
    const short = timeParse(Array(10).fill(unit.repeat(50)), flavor, 30);
    const long = timeParse([unit.repeat(500)], flavor, 30);
    return [
      {
        name: `${flavor}: an everyday pattern`,
        ratio: one / 0.1,
        note: `${one.toFixed(3)} ms by the goal of 0.1 ms`,
      },
      {
        name: `${flavor}: one long pattern by ten of a tenth of its length`,
        ratio: long / short,
        note: `1 is linear; ${long.toFixed(1)} ms for ${unit.length * 500} characters`,
      },
    ];
  });
}
