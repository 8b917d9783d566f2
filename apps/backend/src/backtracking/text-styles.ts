import type { Characters } from "./character-samples.ts";
import type { Word } from "./place-walks.ts";
import type { Part, PatternParts } from "./read-pattern.ts";

type Choice = (characters: Characters) => string;

export interface Styles {
  styles: readonly Style[];
  /** What can stand before the match. */
  leads: readonly string[];
  /** What can stand behind the rounds, beside what is found for each suspicion. */
  endings: readonly string[];
}

interface Style {
  /** Gives a letter of a set, for the text around the rounds. */
  choose: Choice;
  writeRound(pump: Word): string;
}

/** Examples of what an assertion asks for need not be longer. */
const LONGEST_EXAMPLE = 64;

/**
 * Lists the ways to write words as texts. Some patterns look at the same text twice, by an assertion or a reference,
 * and most texts don't get past that: they may have to be of one kind of letter, or of all, or of none that was before.
 */
export function listStyles(
  { samples: { letters }, asserted, looksTwice }: PatternParts,
  kinds: readonly Characters[],
): Styles {
  const listOf = (characters: Characters) =>
    letters.filter((_, bit) => (characters >> BigInt(bit)) & 1n);
  const word: Choice = (characters) => pickLetter(listOf(characters), /[a-z0-9]/);
  const sign: Choice = (characters) => pickLetter(listOf(characters), /[!-/:-@]/);
  /** Writes each round once by each choice. */
  const createStyle = (choose: Choice, ...choices: Choice[]): Style => ({
    choose,
    writeRound: (pump) => choices.map((each) => pump.map(each).join("")).join(""),
  });
  // A condition such as a word's end can depend on the kind of letter.
  const styles = [createStyle(word, word), createStyle(sign, sign)];
  const endings = ["\n", "a"];
  if (!looksTwice) return { styles, leads: [""], endings };

  const other: Choice = (characters) => pickLetter(listOf(characters).reverse(), /[a-z0-9]/);
  const ofKinds = kinds.map(
    (kind): Choice =>
      (characters) =>
        word(characters & kind || characters),
  );
  const examples = asserted.map((part) => findExample(part).map(word).join(""));
  return {
    styles: [
      ...styles,
      createStyle(word, other),
      createStyle(word, word, other),
      createStyle(word, word, sign),
      ...ofKinds.flatMap((ofKind) => [createStyle(ofKind, ofKind), createStyle(ofKind, word)]),
      createStyle(word, ...ofKinds),
      ...examples.map((example): Style => ({ choose: word, writeRound: () => example })),
    ],
    leads: ["", ...examples],
    // The first kind is most often what the pattern takes nowhere.
    endings: [...endings, kinds.map(word).reverse().join("")],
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
