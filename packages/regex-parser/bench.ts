import { parseRegex, RegexFlavor } from "./src/index.ts";

const everyday = "^(?<user>[\\w.+-]+)@(?<host>(?:[a-z\\d-]+\\.)+[a-z]{2,})$";
const flavors = [RegexFlavor.PCRE2, RegexFlavor.JAVASCRIPT, RegexFlavor.PYTHON];

/** Milliseconds of one parse, the best of several rounds. A fresh options record keeps the memory out of it. */
function timeParse(pattern: string, flavor: RegexFlavor, runs: number): number {
  let best = Number.POSITIVE_INFINITY;
  for (let round = 0; round < 12; round++) {
    const start = performance.now();
    for (let run = 0; run < runs; run++) parseRegex(pattern, { flavor, flags: "" });
    best = Math.min(best, (performance.now() - start) / runs);
  }
  return best;
}

/** Tells whether parsing stays quick on everyday patterns, and linear in a pattern's length. */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  return flavors.flatMap((flavor) => {
    const pattern = flavor === RegexFlavor.PYTHON ? everyday.replaceAll("(?<", "(?P<") : everyday;
    const one = timeParse(pattern, flavor, 300);
    const unit = "(?:ab+|[c-e]{2})\\d";
    const short = timeParse(unit.repeat(50), flavor, 10);
    const long = timeParse(unit.repeat(500), flavor, 2);
    return [
      {
        name: `${flavor}: an everyday pattern`,
        ratio: one / 0.1,
        note: `${one.toFixed(3)} ms by the goal of 0.1 ms`,
      },
      {
        name: `${flavor}: ten times the length`,
        ratio: long / short,
        note: `10 is linear; ${long.toFixed(1)} ms for ${unit.length * 500} characters`,
      },
    ];
  });
}
