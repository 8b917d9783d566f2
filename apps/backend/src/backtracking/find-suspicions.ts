import type { RedosFindingKind } from "@sievelab/schemas";
import type { Characters } from "./character-samples.ts";
import { type Exit, type Loop, type PatternGraph, type Place, unite } from "./pattern-graph.ts";

/** Each is one set of characters for each letter of a text. */
export type Word = readonly Characters[];

/** A way to keep an engine busy that the graph allows; a trial tells whether it does. */
export interface Suspicion {
  kind: RedosFindingKind;
  complexity: "exponential" | "polynomial";
  /** The search from many places is part of the cost. */
  isSearch: boolean;
  loops: readonly Loop[];
  /** The text that begins the attack. */
  opening: Word;
  /** What is repeated, and what follows it. */
  rounds: readonly { pump: Word; after: Word }[];
  /** Where the walks stand after each round. */
  places: readonly Place[];
}

/** Steps of all searches together. */
const BUDGET = 300_000;

/** Steps of the searches for endings; none may take more than its share. */
const ENDING_BUDGET = { one: 20_000, all: 2_000_000 };

/** What a walk through several places at once has passed. */
interface Walk {
  at: readonly Place[];
  letter: Characters;
  before: Walk | null;
  kind: RedosFindingKind | null;
}

/**
 * Looks for text that an engine can divide in many ways: each way is tried before it gives up. Two walks through one
 * loop that read the same text double the work with every round; a text that two loops can share, or a loop and the
 * search before it, costs a power of its length.
 */
export class SuspicionFinder {
  readonly #graph: PatternGraph;
  readonly #ids: ReadonlyMap<Place, number>;
  readonly #reachable = new Map<Place, Set<Place>>();
  #steps = 0;
  #endingSteps = 0;

  constructor(graph: PatternGraph) {
    this.#graph = graph;
    this.#ids = new Map(
      [graph.origin, graph.search, ...graph.places].map((place, id) => [place, id]),
    );
  }

  get isExhausted(): boolean {
    return this.#steps > BUDGET;
  }

  /** Finds two ways round one loop. */
  *findAmbiguousRounds(loop: Loop): Generator<Suspicion> {
    const places = this.#graph.places.filter((place) => getOutermost(place) === loop);
    const inside = new Set(places);
    const starts: Walk[] = places.map((place) => createWalk([place, place]));
    for (const walk of this.#walk(starts, (place) => inside.has(place))) {
      const [end, other] = walk.at;
      if (!walk.kind || !end || end !== other) continue;
      const letters = listLetters(walk);
      const start = getStart(walk);
      const back = this.#findWay(end, start);
      const opening = this.#findOpening(start);
      if (!back || !opening) continue;
      const rounds = [{ pump: [...letters, ...back], after: [] }];
      const { kind } = walk;
      const common = { kind, complexity: "exponential", isSearch: false, loops: [loop] } as const;
      yield { ...common, opening, rounds, places: [start] };
    }
  }

  /** Finds text that can belong to either of two loops, unless both are known. */
  *findSharedText(known: ReadonlySet<Loop | null>): Generator<Suspicion> {
    const looping = this.#graph.places.filter((place) => place.loop);
    for (const first of looping) {
      for (const second of looping) {
        if (this.isExhausted) return;
        const isPair =
          !(known.has(first.loop) && known.has(second.loop)) &&
          getOutermost(first) !== getOutermost(second) &&
          (first.characters & second.characters) !== 0n &&
          this.#canReach(first, second);
        const pump = isPair && this.#findSharedWord(first, second);
        const opening = pump && this.#findOpening(first);
        if (!pump || !opening) continue;
        const loops = [first.loop, second.loop].filter((loop) => loop !== null);
        const kind = getOverlapKind(first, second);
        const places = [first, second];
        const common = { kind, complexity: "polynomial", isSearch: false, loops, places } as const;
        yield { ...common, opening, rounds: [{ pump, after: [] }] };
        if (second.reference) yield* this.#repeatCapture(common, first, second, pump);
      }
    }
  }

  /** Lets the group be long whose text is compared again and again. */
  *#repeatCapture(
    common: Omit<Suspicion, "opening" | "rounds">,
    first: Place,
    { reference }: Place,
    pump: Word,
  ): Generator<Suspicion> {
    const places = (reference && this.#graph.captures.get(reference)) ?? [];
    const [letter = 0n] = pump;
    const place = places.find(({ loop, characters }) => loop && (characters & letter) !== 0n);
    const opening = place && this.#findOpening(place);
    const after = place && this.#findWay(place, first);
    if (!opening || !after) return;
    const shared = [letter & place.characters];
    yield {
      ...common,
      opening,
      rounds: [
        { pump: shared, after },
        { pump: shared, after: [] },
      ],
    };
  }

  /** Finds text that a loop takes and gives back, from each place where the search begins. */
  *findRepeatedSearch(known: ReadonlySet<Loop | null>): Generator<Suspicion> {
    const { search, places } = this.#graph;
    for (const place of places) {
      const loop = getOutermost(place);
      if (!loop || known.has(loop) || !isRetried(place, places) || !this.#canReach(search, place))
        continue;
      const pump = this.#findSharedWord(search, place);
      if (!pump) continue;
      const kind = place.loop?.parent ? "composite-search-retry" : "end-search-retry";
      const rounds = [{ pump, after: [] }];
      const common = { kind, complexity: "polynomial", isSearch: true, loops: [loop] } as const;
      yield { ...common, opening: [], rounds, places: [place] };
    }
  }

  /**
   * Finds the shortest text that ends all walks, so that the engine has to go back, or else what ends most of them. Each
   * part that it begins with may do as well: where a walk ends, the match can succeed.
   */
  findEnding({ places, rounds }: Suspicion, letters: readonly Characters[]): Word {
    const pump = rounds.at(-1)?.pump ?? [];
    if (this.#endingSteps > ENDING_BUDGET.all) return [];
    const limit = this.#endingSteps + ENDING_BUDGET.one;
    const pass = (from: readonly Place[], letter: Characters) => {
      const reached = new Set<Place>();
      for (const { exits } of from) {
        this.#endingSteps += exits.length;
        for (const { to } of exits) {
          if (this.#ids.has(to) && (to.characters & letter) !== 0n) reached.add(to);
        }
      }
      return [...reached];
    };
    const start = { live: [...pump, ...pump].reduce(pass, places), word: [] as Characters[] };
    let best = start;
    const seen = new Set<string>();
    const open = [start];
    for (const { live, word } of open) {
      if (best.live.length === 0 || this.#endingSteps > limit) break;
      for (const letter of letters) {
        const next = { live: pass(live, letter), word: [...word, letter] };
        const key = next.live.map((place) => this.#ids.get(place)).join(" ");
        if (seen.has(key)) continue;
        seen.add(key);
        open.push(next);
        if (next.live.length < best.live.length) best = next;
      }
    }
    return best.word;
  }

  /** Gives a word that leads round both places, and from the first to the second. */
  #findSharedWord(first: Place, second: Place): Word | null {
    const loops = [getOutermost(first), getOutermost(second)];
    const isInside = (place: Place, index: number) => {
      if (index === 1) return place === second || this.#canReach(place, second);
      return (
        getOutermost(place) === loops[index / 2] && (loops[index / 2] !== null || place === first)
      );
    };
    for (const walk of this.#walk([createWalk([first, first, second])], isInside)) {
      const [a, b, c] = walk.at;
      if (a === first && b === second && c === second) return listLetters(walk);
    }
    return null;
  }

  /** Takes walks on in all ways in which their places take the same text, the shortest first. */
  *#walk(
    starts: readonly Walk[],
    isInside: (place: Place, index: number) => boolean,
  ): Generator<Walk> {
    const seen = new Set<string>();
    const open = [...starts];
    for (let index = 0; index < open.length; index++) {
      const walk = open[index]!;
      const ways = walk.at.map(({ exits }, place) => exits.filter(({ to }) => isInside(to, place)));
      for (const exits of combine(ways)) {
        if (++this.#steps > BUDGET) return;
        const at = exits.map(({ to }) => to);
        const letter = at.reduce((shared, { characters }) => shared & characters, -1n);
        if (letter === 0n) continue;
        const kind = walk.kind ?? compareExits(exits);
        // Walks that are still together say nothing; those that parted at one place need not do it again.
        const key = `${kind ? "" : "="}${at.map((place) => this.#ids.get(place)).join(" ")}`;
        if (seen.has(key)) continue;
        seen.add(key);
        const next = { at, letter, before: walk, kind };
        yield next;
        open.push(next);
      }
    }
  }

  #canReach(from: Place, to: Place): boolean {
    let reachable = this.#reachable.get(from);
    if (!reachable) {
      reachable = new Set();
      const open = [from];
      for (let place = open.pop(); place; place = open.pop()) {
        for (const exit of place.exits) {
          if (reachable.has(exit.to)) continue;
          reachable.add(exit.to);
          open.push(exit.to);
        }
      }
      this.#reachable.set(from, reachable);
    }
    return reachable.has(to);
  }

  #findOpening(place: Place): Word | null {
    const { origin, search, captures } = this.#graph;
    const [needed] = (place.needed && captures.get(place.needed)) ?? [];
    const before = needed && this.#findWay(origin, needed);
    const after = needed && this.#findWay(needed, place);
    if (before && after) return [...before, ...after];
    return this.#findWay(origin, place) ?? this.#findWay(search, place);
  }

  #findWay(from: Place, to: Place): Word | null {
    if (from === to) return [];
    for (const walk of this.#walk([createWalk([from])], () => true)) {
      if (walk.at[0] === to) return listLetters(walk);
    }
    return null;
  }
}

function createWalk(at: readonly Place[]): Walk {
  return { at, letter: 0n, before: null, kind: null };
}

function listLetters(walk: Walk): Characters[] {
  return walk.before ? [...listLetters(walk.before), walk.letter] : [];
}

function getStart(walk: Walk): Place {
  while (walk.before) walk = walk.before;
  return walk.at[0]!;
}

/** Tells how two ways part: in an alternative, or in where one round ends and the next begins. */
function compareExits([first, second]: readonly Exit[]): RedosFindingKind | null {
  if (first === second || !second) return null;
  return first?.to.alternative === second.to.alternative
    ? "repetition-ambiguity"
    : "ambiguous-repeated-alternation";
}

/** Gives every choice of one exit from each list. */
function* combine(lists: readonly (readonly Exit[])[]): Generator<Exit[]> {
  const [first = [], ...rest] = lists;
  for (const exit of first) {
    if (rest.length === 0) yield [exit];
    else for (const others of combine(rest)) yield [exit, ...others];
  }
}

/** A loop gives characters back only to what could take them, or to a condition. */
function isRetried(place: Place, places: readonly Place[]): boolean {
  const loop = getOutermost(place);
  const taken = unite(places.filter((other) => getOutermost(other) === loop));
  return place.exits.some(
    ({ to, isConditional }) =>
      getOutermost(to) !== loop &&
      (isConditional || (places.includes(to) && (to.characters & taken) !== 0n)),
  );
}

export function getOutermost({ loop }: Place): Loop | null {
  while (loop?.parent) loop = loop.parent;
  return loop;
}

function getOverlapKind(first: Place, second: Place): RedosFindingKind {
  if (first.reference || second.reference) return "backreference-replay-ambiguity";
  if (first.loop?.isBounded || second.loop?.isBounded) return "bounded-suffix-retry";
  const areNeighbours = first.exits.some((exit) => exit.to === second);
  return areNeighbours ? "adjacent-repetition-overlap" : "nested-search-retry";
}
