import type { CharacterSamples, Characters } from "./character-samples.ts";
import type { Suspicion } from "./find-suspicions.ts";
import type { Word } from "./place-walks.ts";

/** Makes a text that keeps an engine the busier the larger the number is. */
export type Attack = (rounds: number) => string;

/**
 * Writes a suspicion as texts to try out. The letters that stand for sets, and what stands around the rounds, decide
 * whether a match fails in the end: only then the engine tries all ways.
 */
export function* listAttacks(
  { opening, rounds, isSearch }: Suspicion,
  ending: Word,
  { letters }: CharacterSamples,
): Generator<Attack> {
  const known = new Set<string>();
  // A condition such as a word's end can depend on the kind of letter.
  for (const preferred of [/[a-z0-9]/, /[!-/:-@]/]) {
    const write = (word: Word) =>
      word.map((characters) => pickLetter(letters, characters, preferred)).join("");
    const parts = rounds.map(({ pump, after }) => [write(pump), write(after)] as const);
    const start = write(opening);
    const end = write(ending);
    const ends = ["", ...Array.from(end, (_, index) => end.slice(0, index + 1)), "\n", "a"];
    for (const last of new Set(ends)) {
      // What a search finds at once at the text's start is no proof against it.
      for (const first of isSearch ? ["", last] : [""]) {
        const attack = (count: number) =>
          first + start + parts.map(([pump, after]) => pump.repeat(count) + after).join("") + last;
        if (known.has(attack(2))) continue;
        known.add(attack(2));
        yield attack;
      }
    }
  }
}

/** Prefers what a reader can see. */
function pickLetter(letters: readonly string[], characters: Characters, preferred: RegExp): string {
  const found = letters.filter((_, bit) => (characters >> BigInt(bit)) & 1n);
  return (
    found.find((letter) => preferred.test(letter)) ??
    found.find((letter) => letter > " ") ??
    found[0] ??
    ""
  );
}
