import type { ParseResult } from "@sievelab/regex-parser";
import type { RedosFinding, RedosSeverity } from "@sievelab/schemas";
import type { CharacterSamples, Characters } from "./character-samples.ts";
import {
  findAmbiguousRounds,
  findRepeatedSearch,
  findSharedText,
  type Suspicion,
} from "./find-suspicions.ts";
import { type Attack, listAttacks } from "./list-attacks.ts";
import { createPatternGraph, getOutermost, type Loop, type Place } from "./pattern-graph.ts";
import { PlaceWalks } from "./place-walks.ts";
import { readPattern } from "./read-pattern.ts";
import { listStyles } from "./text-styles.ts";
import { createTrialEngine } from "./trial-engine.ts";

export interface ProvenFinding extends Pick<RedosFinding, "kind" | "complexity" | "highlights"> {
  severity: RedosSeverity;
  attack: Attack;
}

export interface Analysis {
  findings: ProvenFinding[];
  /** False when something was only guessed. */
  isExact: boolean;
  /** The search gave up before it had tried all. */
  isExhausted: boolean;
}

/** Steps after which a run counts as endless. */
const STEP_LIMIT = 60_000;
/** Steps of all trials in the usual styles together, and as many in the special ones. */
const TRIAL_BUDGET = 3_000_000;
/** How often a text is repeated; the first is enough for what doubles with each. */
const ROUNDS = [24, 48, 96, 192];
/** Twice the text takes twice the steps when all is well, and four times or more when it isn't. */
const SOUND_GROWTH = 2.8;

/** Finds the parts of a pattern that a crafted text can keep an engine busy with; each was tried out. */
export function findBacktracking(parsed: ParseResult): Analysis {
  const hasLoops = parsed.tokens.some(
    (token) => token.type === "subroutine" || (token.type === "quantifier" && token.to > 1),
  );
  if (!hasLoops) return { findings: [], isExact: true, isExhausted: false };
  const pattern = readPattern(parsed);
  const graph = createPatternGraph(pattern);
  const walks = new PlaceWalks(graph);
  const run = createTrialEngine(pattern);
  const findings: ProvenFinding[] = [];
  const covered = new Set<Loop | null>();
  // Letters that the pattern tells apart, each as a set of its own.
  const letters = listDistinctLetters(pattern.samples, graph.places);
  const styles = listStyles(pattern, letters);
  const trialSteps = { usual: 0, special: 0 };

  /** Tells whether longer texts of this kind keep the engine ever busier; "exponentially" when a short one does. */
  function tryOut({ lead, write }: Attack, isSearch: boolean, styleKind: keyof typeof styles) {
    let before = 0;
    let growth = 0;
    for (const rounds of ROUNDS) {
      const steps = run(write(rounds), STEP_LIMIT, isSearch ? undefined : Array.from(lead).length);
      trialSteps[styleKind] += typeof steps === "number" ? steps : STEP_LIMIT;
      if (steps === "endless") {
        if (before === 0) return "exponential";
        return Math.max(growth, STEP_LIMIT / before) > SOUND_GROWTH ? "polynomial" : null;
      }
      if (steps === "deep") break;
      growth = before && steps / before;
      before = steps;
    }
    return growth > SOUND_GROWTH ? "polynomial" : null;
  }

  /** Keeps the suspicion when a text in one of the styles proves it. */
  function prove(suspicion: Suspicion, styleKind: keyof typeof styles): boolean {
    const { kind, loops, isSearch, places, rounds } = suspicion;
    const ending = walks.findEnding(places, rounds.at(-1)?.pump ?? [], letters);
    for (const attack of listAttacks(suspicion, ending, styles[styleKind])) {
      if (trialSteps[styleKind] > TRIAL_BUDGET) return false;
      const growth = tryOut(attack, isSearch, styleKind);
      if (!growth) continue;
      // Several endless loops in a row can seem to double the work, too.
      const isPower =
        suspicion.complexity === "polynomial" && loops.some((loop) => !loop.isBounded);
      const complexity = isPower ? "polynomial" : growth;
      const severity = isSearch ? "low" : complexity === "exponential" ? "high" : "medium";
      const highlights = loops.map(({ span }) => span);
      // A row of loops that all share their text is one fault.
      const known = findings.find(
        (finding) =>
          finding.kind === kind && highlights.some((span) => finding.highlights.includes(span)),
      );
      if (known) known.highlights = [...new Set([...known.highlights, ...highlights])];
      else findings.push({ kind, complexity, severity, highlights, attack });
      for (const loop of loops) covered.add(loop);
      return true;
    }
    return false;
  }

  /** Tries the usual texts for all suspicions first, so that the others don't take their steps. */
  function proveAll(suspicions: Iterable<Suspicion>, isOneEnough: boolean): void {
    const unproven: Suspicion[] = [];
    for (const suspicion of suspicions) {
      if (!prove(suspicion, "usual")) unproven.push(suspicion);
      else if (isOneEnough) return;
    }
    for (const suspicion of unproven) {
      if (suspicion.loops.every((loop) => covered.has(loop))) continue;
      prove(suspicion, "special");
    }
  }

  for (const loop of new Set(graph.places.map(getOutermost))) {
    if (loop) proveAll(findAmbiguousRounds(graph, walks, loop), true);
  }
  proveAll(findSharedText(graph, walks, covered), false);
  for (const suspicion of findRepeatedSearch(graph, walks, covered)) {
    prove(suspicion, "usual");
  }
  return {
    findings,
    isExact: pattern.isExact,
    isExhausted:
      graph.isCut ||
      walks.isExhausted ||
      Math.max(trialSteps.usual, trialSteps.special) > TRIAL_BUDGET,
  };
}

/** Gives one letter for each group of letters that all places take alike. */
function listDistinctLetters(
  { letters }: CharacterSamples,
  places: readonly Place[],
): Characters[] {
  const sets = [...new Set(places.map(({ characters }) => characters))];
  const groups = new Map<string, Characters>();
  for (const [bit] of letters.entries()) {
    const letter = 1n << BigInt(bit);
    const group = sets.map((set) => (set & letter ? 1 : 0)).join("");
    groups.set(group, (groups.get(group) ?? 0n) | letter);
  }
  return [...groups.values()];
}
