import type { Suspicion } from "./find-suspicions.ts";
import type { Word } from "./place-walks.ts";
import type { Style } from "./text-styles.ts";

/** A text that keeps an engine the busier the larger the number is. */
export interface Attack {
  /** Stands before the match. */
  lead: string;
  write(rounds: number): string;
}

/**
 * Writes a suspicion as texts to try out. The letters that stand for sets, and what stands around the rounds, decide
 * whether a match fails in the end: only then the engine tries all ways.
 */
export function* listAttacks(
  { opening, rounds, isSearch }: Suspicion,
  ending: Word,
  styles: readonly Style[],
): Generator<Attack> {
  const known = new Set<string>();
  for (const { choose, writeRound, leads, endings } of styles) {
    const write = (word: Word) => word.map(choose).join("");
    const parts = rounds.map(({ pump, after }) => [writeRound(pump), write(after)] as const);
    // The last letter is in the first round already.
    const start = write(opening.slice(0, -1)) + writeRound(opening.slice(-1));
    const end = write(ending);
    const ends = ["", ...Array.from(end, (_, index) => end.slice(0, index + 1)), ...endings];
    for (const last of new Set(ends)) {
      // What a search finds at once at the text's start is no proof against it.
      for (const lead of isSearch ? ["", last] : leads) {
        const attack = (count: number) =>
          lead + start + parts.map(([pump, after]) => pump.repeat(count) + after).join("") + last;
        if (known.has(attack(2))) continue;
        known.add(attack(2));
        yield { lead, write: attack };
      }
    }
  }
}
