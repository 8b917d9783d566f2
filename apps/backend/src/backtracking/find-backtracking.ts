import type { ParseResult } from "@sievelab/regex-parser";
import type { RedosFinding, RedosSeverity } from "@sievelab/schemas";
import type { CharacterSamples, Characters } from "./character-samples.ts";
import { getOutermost, type Suspicion, SuspicionFinder } from "./find-suspicions.ts";
import { createPatternGraph, type Loop } from "./pattern-graph.ts";
import { readPattern } from "./read-pattern.ts";
import { createTrialEngine } from "./trial-engine.ts";

export interface ProvenFinding extends Pick<RedosFinding, "kind" | "complexity" | "highlights"> {
  severity: RedosSeverity;
  /** Makes a text that keeps an engine the busier the larger the number is. */
  createAttack(rounds: number): string;
}

export interface Analysis {
  findings: ProvenFinding[];
  /** False when something was only guessed. */
  isExact: boolean;
  /** The search gave up before it had tried all. */
  isExhausted: boolean;
}

/** Steps after which a run counts as endless; linear ones stay far below. */
const STEP_LIMIT = 200_000;
/** All trials together. */
const TRIAL_BUDGET = 10_000_000;
/** Few enough for what counts no further, many enough for what doubles with each. */
const SHORT_ROUNDS = 24;
const ROUNDS = 128;
/** Twice the text takes twice the steps when all is well, and four times or more when it isn't. */
const SOUND_GROWTH = 2.8;

/** Finds the parts of a pattern that a crafted text can keep an engine busy with; each was tried out. */
export function findBacktracking(parsed: ParseResult): Analysis {
  const pattern = readPattern(parsed);
  const graph = createPatternGraph(pattern);
  const finder = new SuspicionFinder(graph);
  const run = createTrialEngine(pattern);
  const findings: ProvenFinding[] = [];
  const covered = new Set<Loop>();
  const endings = listEndings(
    pattern.samples,
    graph.places.map(({ characters }) => characters),
  );
  let trialSteps = 0;

  /** Keeps the suspicion when a text proves it. */
  function prove(suspicion: Suspicion): boolean {
    if (trialSteps > TRIAL_BUDGET) return false;
    for (const ending of endings) {
      const createAttack = (rounds: number) =>
        createText(suspicion, pattern.samples, rounds) + ending;
      const { isSearch } = suspicion;
      const count = (rounds: number) => {
        const trial = run(createAttack(rounds), STEP_LIMIT, isSearch);
        trialSteps += trial.steps;
        return trial;
      };
      const isExplosive = count(SHORT_ROUNDS).isStopped;
      if (!isExplosive) {
        const few = count(ROUNDS);
        const many = few.isStopped ? few : count(2 * ROUNDS);
        if (!many.isStopped && many.steps < few.steps * SOUND_GROWTH) continue;
      }
      const { kind, loops } = suspicion;
      const isBounded = loops.every((loop) => loop.isBounded);
      const complexity = isExplosive && isBounded ? "exponential" : suspicion.complexity;
      const severity = isSearch ? "low" : complexity === "exponential" ? "high" : "medium";
      const highlights = loops.map(({ span }) => span);
      findings.push({ kind, complexity, severity, highlights, createAttack });
      for (const loop of loops) covered.add(loop);
      return true;
    }
    return false;
  }

  const isCovered = ({ loops }: Suspicion) => loops.every((loop) => covered.has(loop));

  for (const loop of new Set(graph.places.map(getOutermost))) {
    for (const suspicion of loop ? finder.findAmbiguousRounds(loop) : []) {
      if (prove(suspicion)) break;
    }
  }
  for (const suspicion of finder.findSharedText()) {
    if (!isCovered(suspicion)) prove(suspicion);
  }
  if (findings.length === 0) {
    for (const suspicion of finder.findRepeatedSearch()) {
      if (!isCovered(suspicion)) prove(suspicion);
    }
  }
  return {
    findings,
    isExact: pattern.isExact,
    isExhausted: graph.isCut || finder.isExhausted || trialSteps > TRIAL_BUDGET,
  };
}

function createText(
  { opening, rounds }: Suspicion,
  { letters }: CharacterSamples,
  count: number,
): string {
  const write = (word: readonly Characters[]) =>
    word.map((characters) => pickLetter(letters, characters)).join("");
  return (
    write(opening) +
    rounds.map(({ pump, after }) => write(pump).repeat(count) + write(after)).join("")
  );
}

/** Prefers what a reader can see. */
function pickLetter(letters: readonly string[], characters: Characters): string {
  const found = letters.filter((_, bit) => (characters >> BigInt(bit)) & 1n);
  return (
    found.find((letter) => /[a-z0-9]/.test(letter)) ??
    found.find((letter) => letter > " ") ??
    found[0] ??
    ""
  );
}

/** Texts that may keep a match from ending well: a letter that few places take, a line's end, nothing. */
function listEndings({ letters }: CharacterSamples, taken: readonly Characters[]): string[] {
  const counts = letters.map((letter, bit) => ({
    letter,
    count: taken.filter((characters) => (characters >> BigInt(bit)) & 1n).length,
  }));
  const [rarest] = counts.sort((a, b) => a.count - b.count);
  return [...new Set([rarest?.letter ?? "", "", "\n", "\n\n", "!"])];
}
