import type { Characters } from "./character-samples.ts";
import type { Word } from "./place-walks.ts";
import type { Part, PatternParts } from "./read-pattern.ts";

type Choice = (characters: Characters) => string;

/** A way to write words as texts. */
export interface Style {
  /** Gives a letter of a set, for the text around the rounds. */
  choose: Choice;
  writeRound(pump: Word): string;
  /** What can stand before the match. */
  leads: readonly string[];
  /** What can stand behind the rounds, beside what is found for each suspicion. */
  endings: readonly string[];
}

/** Examples of what an assertion asks for need not be longer. */
const LONGEST_EXAMPLE = 64;

/**
 * Lists the styles to try first, and some for patterns that look at the same text twice, by an assertion or a
 * reference. Most texts don't get past that: they may have to be of one kind of letter, or of all, or of none that was
 * before.
 */
export function listStyles(
  { samples: { letters }, asserted, looksTwice }: PatternParts,
  kinds: readonly Characters[],
): { usual: Style[]; special: Style[] } {
  const listOf = (characters: Characters) =>
    letters.filter((_, bit) => (characters >> BigInt(bit)) & 1n);
  const word: Choice = (characters) => pickLetter(listOf(characters), /[a-z0-9]/);
  const sign: Choice = (characters) => pickLetter(listOf(characters), /[!-/:-@]/);
  const other: Choice = (characters) => pickLetter(listOf(characters).reverse(), /[a-z0-9]/);
  /** Writes each round once by each choice. */
  const writeBy = (choose: Choice, ...choices: Choice[]) => ({
    choose,
    writeRound: (pump: Word) => choices.map((each) => pump.map(each).join("")).join(""),
  });
  const usualEndings = ["\n", "a"];
  // A condition such as a word's end can depend on the kind of letter.
  const usual = [writeBy(word, word), writeBy(sign, sign)].map(
    (style): Style => ({ ...style, leads: [""], endings: usualEndings }),
  );
  if (!looksTwice) return { usual, special: [] };

  const examples = asserted.map(({ part, isBehind }) => ({
    text: findExample(part).map(word).join(""),
    isBehind,
  }));
  const ofKinds = kinds.map(
    (kind): Choice =>
      (characters) =>
        word(characters & kind || characters),
  );
  // One letter of each kind. The first kind is most often what the pattern takes nowhere.
  const all = kinds.map(word);
  const surroundings = {
    leads: ["", ...examples.filter(({ isBehind }) => isBehind).map(({ text }) => text)],
    endings: [
      ...usualEndings,
      all.toReversed().join(""),
      // Nothing goes on behind the first letter, but an assertion finds the rest.
      ["", ...examples.map(({ text }) => text), ...all].join(all[0]),
    ],
  };
  const doubled = all.map((letter) => letter.repeat(2));
  const special = [
    writeBy(word, other),
    writeBy(word, word, other),
    writeBy(word, word, sign),
    ...ofKinds.flatMap((ofKind) => [writeBy(ofKind, ofKind), writeBy(ofKind, word)]),
    writeBy(word, ...ofKinds),
    ...examples.map(({ text }) => ({ choose: word, writeRound: () => text })),
  ].map((style): Style => ({ ...style, ...surroundings }));
  return {
    usual,
    special: [
      {
        ...writeBy(word, word),
        ...surroundings,
        endings: [...surroundings.endings, ...doubled],
      },
      ...special,
    ],
  };
}

/** Gives a short text that a part takes. */
function findExample(part: Part): Word {
  switch (part.type) {
    case "characters":
      return [part.characters];
    case "sequence":
      return part.parts.flatMap(findExample).slice(0, LONGEST_EXAMPLE);
    case "choice":
      return part.parts[0] ? findExample(part.parts[0]) : [];
    case "repetition": {
      const round = findExample(part.part);
      const length = Math.min(part.from, LONGEST_EXAMPLE);
      return Array.from({ length }, () => round)
        .flat()
        .slice(0, LONGEST_EXAMPLE);
    }
    case "capture":
    case "atomic":
      return findExample(part.part);
    default:
      return [];
  }
}

/** Prefers what a reader can see. */
function pickLetter(letters: readonly string[], preferred: RegExp): string {
  return (
    letters.find((letter) => preferred.test(letter)) ??
    letters.find((letter) => letter > " ") ??
    letters[0] ??
    ""
  );
}
