import type { Characters } from "./character-samples.ts";
import type { Exit, PatternGraph, Place } from "./pattern-graph.ts";

/** Each is one set of characters for each letter of a text. */
export type Word = readonly Characters[];

/** What a walk through several places at once has passed. */
interface Walk {
  at: readonly Place[];
  letter: Characters;
  before: Walk | null;
  /** Where its ways have parted. */
  parting: readonly Exit[] | null;
}

/** Steps of all walks together. */
const BUDGET = 300_000;

/** Steps of the searches for endings; none may take more than its share. */
const ENDING_BUDGET = { one: 20_000, all: 2_000_000 };

/** Walks through a pattern's graph, up to a number of steps. */
export class PlaceWalks {
  readonly #ids: ReadonlyMap<Place, number>;
  readonly #reachable = new Map<Place, Set<Place>>();
  #steps = 0;
  #endingSteps = 0;

  constructor({ origin, search, places }: PatternGraph) {
    this.#ids = new Map([origin, search, ...places].map((place, id) => [place, id]));
  }

  get isExhausted(): boolean {
    return this.#steps > BUDGET;
  }

  /** Takes walks on in all ways in which their places take the same text, the shortest first. */
  *walk(
    starts: readonly (readonly Place[])[],
    isInside: (place: Place, index: number) => boolean,
  ): Generator<Walk> {
    const seen = new Set<string>();
    const open: Walk[] = starts.map((at) => ({ at, letter: 0n, before: null, parting: null }));
    for (const walk of open) {
      const ways = walk.at.map(({ exits }, index) => exits.filter(({ to }) => isInside(to, index)));
      for (const exits of combine(ways)) {
        if (++this.#steps > BUDGET) return;
        const at = exits.map(({ to }) => to);
        const letter = at.reduce((shared, { characters }) => shared & characters, -1n);
        if (letter === 0n) continue;
        const parting = walk.parting ?? (exits.some((exit) => exit !== exits[0]) ? exits : null);
        const key = `${parting ? "" : "="}${this.#describe(at)}`;
        if (seen.has(key)) continue;
        seen.add(key);
        const next = { at, letter, before: walk, parting };
        yield next;
        open.push(next);
      }
    }
  }

  canReach(from: Place, to: Place): boolean {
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

  /** Finds the shortest text between two places. */
  findWay(from: Place, to: Place): Word | null {
    if (from === to) return [];
    for (const walk of this.walk([[from]], () => true)) {
      if (walk.at[0] === to) return listLetters(walk);
    }
    return null;
  }

  /**
   * Finds the shortest text that leads nowhere from some places, so that the engine has to go back, or else what ends
   * most ways. Each part that it begins with may do as well: where a way ends, the match can succeed.
   */
  findEnding(places: readonly Place[], pump: Word, letters: readonly Characters[]): Word {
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
        const key = this.#describe(next.live);
        if (seen.has(key)) continue;
        seen.add(key);
        open.push(next);
        if (next.live.length < best.live.length) best = next;
      }
    }
    return best.word;
  }

  #describe(places: readonly Place[]): string {
    return places.map((place) => this.#ids.get(place)).join(" ");
  }
}

export function listLetters(walk: Walk): Characters[] {
  return walk.before ? [...listLetters(walk.before), walk.letter] : [];
}

export function getStart(walk: Walk): Place | undefined {
  return walk.before ? getStart(walk.before) : walk.at[0];
}

/** Gives every choice of one exit from each list. */
function* combine(lists: readonly (readonly Exit[])[]): Generator<Exit[]> {
  const [first = [], ...rest] = lists;
  for (const exit of first) {
    if (rest.length === 0) yield [exit];
    else for (const others of combine(rest)) yield [exit, ...others];
  }
}
