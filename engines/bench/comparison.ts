import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";

/** What was found, and the milliseconds of the quickest round. */
export interface Measurement {
  matches: number;
  time: number;
}

/** A line of the benchmark. */
export interface Comparison {
  name: string;
  /** Our time by the other one. */
  ratio: number;
  note: string;
}

/** Everyday patterns that all flavours read alike. */
export const PATTERNS = {
  words: "[a-z0-9]+",
  "dates with three groups": "([0-9]{4})-([0-9]{2})-([0-9]{2})",
  "mail addresses": "[a-z]+@[a-z]+\\.com",
  alternatives: "fox|dogs|cat",
  quotations: '"[^"]*"',
};

/** Their text, in ASCII; repeated it makes a megabyte. */
export const TEXT =
  'The quick brown fox jumps over 12 lazy dogs, on 2024-05-17; mail me@home.com or say "hello"! ';
export const REPEAT = Math.ceil(2 ** 20 / TEXT.length);

export const ROUNDS = 5;

setFlagsFromString("--expose-gc");
const collectGarbage: () => void = runInNewContext("gc");

/** Measures a function that finds all matches and answers their number. */
export function measure(findAll: () => number, rounds = ROUNDS): Measurement {
  let best: Measurement = { matches: 0, time: Number.POSITIVE_INFINITY };
  for (let round = 0; round < rounds; round++) {
    // So that a round finds room for its result: new memory can cost more than the search.
    collectGarbage();
    const start = performance.now();
    const matches = findAll();
    const time = performance.now() - start;
    if (time < best.time) best = { matches, time };
  }
  return best;
}

/** Compares two engines that each measure all cases at a call. */
export function compareInTurns(
  cases: readonly string[],
  engine: { name: string; run: () => Measurement[] },
  other: { name: string; run: () => Measurement[] },
): Comparison[] {
  // In turns, so that a busy moment of the machine hits both.
  const turns = [0, 1, 2].map(() => ({ ours: engine.run(), others: other.run() }));
  return cases.map((title, index) => {
    const ours = turns.map((turn) => turn.ours[index]!);
    const others = turns.map((turn) => turn.others[index]!);
    if (ours[0]!.matches !== others[0]!.matches) {
      throw new Error(`${engine.name}, ${title}: ${other.name} finds other matches`);
    }
    return {
      name: `${engine.name}: ${title}`,
      ratio: getBestTime(ours) / getBestTime(others),
      note: `our time by that of ${other.name}`,
    };
  });
}

const getBestTime = (measurements: Measurement[]) =>
  Math.min(...measurements.map(({ time }) => time));
