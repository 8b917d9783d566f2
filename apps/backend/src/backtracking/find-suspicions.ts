import type { RedosFindingKind } from "@sievelab/schemas";
import {
  type Exit,
  getOutermost,
  isWithin,
  type Loop,
  type PatternGraph,
  type Place,
  unite,
} from "./pattern-graph.ts";
import { getStart, listLetters, type PlaceWalks, type Word } from "./place-walks.ts";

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
  /** Where the engine can be after each round. */
  places: readonly Place[];
}

/** Loops of which nothing more need be said. */
type KnownLoops = ReadonlySet<Loop | null>;

/** Finds two ways round one loop with the same text: they double the work with every round. */
export function* findAmbiguousRounds(
  graph: PatternGraph,
  walks: PlaceWalks,
  loop: Loop,
): Generator<Suspicion> {
  const places = graph.places.filter((place) => getOutermost(place) === loop);
  const inside = new Set(places);
  const starts = places.map((place) => [place, place]);
  for (const walk of walks.walk(starts, (place) => inside.has(place))) {
    const [end, other] = walk.at;
    const start = getStart(walk);
    if (!walk.parting || !start || !end || end !== other) continue;
    const back = walks.findWay(end, start);
    const opening = findOpening(graph, walks, start);
    if (!back || !opening) continue;
    yield {
      kind: getAmbiguityKind(walk.parting),
      complexity: "exponential",
      isSearch: false,
      loops: [loop],
      opening,
      rounds: [{ pump: [...listLetters(walk), ...back], after: [] }],
      places: [start],
    };
  }
}

/** Finds text that can belong to either of two loops: it costs a power of its length. */
export function* findSharedText(
  graph: PatternGraph,
  walks: PlaceWalks,
  known: KnownLoops,
): Generator<Suspicion> {
  const looping = graph.places.filter((place) => place.loop);
  for (const first of looping) {
    for (const second of looping) {
      if (walks.isExhausted) return;
      const isPair =
        !(known.has(first.loop) && known.has(second.loop)) &&
        areSeparate(first, second, known) &&
        (first.characters & second.characters) !== 0n &&
        walks.canReach(first, second);
      const pump = isPair && findSharedWord(walks, first, second);
      const opening = pump && findOpening(graph, walks, first);
      if (!pump || !opening) continue;
      const suspicion: Suspicion = {
        kind: getOverlapKind(first, second),
        complexity: "polynomial",
        isSearch: false,
        loops: [first.loop, second.loop].filter((loop) => loop !== null),
        opening,
        rounds: [{ pump, after: [] }],
        places: [first, second],
      };
      yield suspicion;
      const long = second.reference && repeatCapture(graph, walks, first, second, pump);
      if (long) yield { ...suspicion, ...long };
    }
  }
}

/** Finds text that a loop takes and gives back, from each place where the search begins. */
export function* findRepeatedSearch(
  { search, places }: PatternGraph,
  walks: PlaceWalks,
  known: KnownLoops,
): Generator<Suspicion> {
  for (const place of places) {
    const loop = getOutermost(place);
    if (!loop || known.has(loop) || !isRetried(place, places)) continue;
    const pump = walks.canReach(search, place) && findSharedWord(walks, search, place);
    if (!pump) continue;
    yield {
      kind: place.loop?.parent ? "composite-search-retry" : "end-search-retry",
      complexity: "polynomial",
      isSearch: true,
      loops: [loop],
      opening: [],
      rounds: [{ pump, after: [] }],
      places: [place],
    };
  }
}

/** Lets the group be long whose text is compared again and again. */
function repeatCapture(
  graph: PatternGraph,
  walks: PlaceWalks,
  first: Place,
  { reference }: Place,
  [letter = 0n]: Word,
): Pick<Suspicion, "opening" | "rounds"> | null {
  const places = (reference && graph.captures.get(reference)) ?? [];
  const place = places.find(({ loop, characters }) => loop && (characters & letter) !== 0n);
  const opening = place && findOpening(graph, walks, place);
  const after = place && walks.findWay(place, first);
  if (!opening || !after) return null;
  const pump = [letter & place.characters];
  return {
    opening,
    rounds: [
      { pump, after },
      { pump, after: [] },
    ],
  };
}

/** What shares text within one loop doubles the work with its rounds, unless the engine remembers where they failed. */
function areSeparate(first: Place, second: Place, known: KnownLoops): boolean {
  const loop = getOutermost(first);
  if (loop !== getOutermost(second)) return true;
  return loop?.remembersFailures === true && !known.has(loop) && first.loop !== second.loop;
}

/** Gives a word that leads round both places, and from the first to the second. */
function findSharedWord(walks: PlaceWalks, first: Place, second: Place): Word | null {
  const isInside = (place: Place, index: number) => {
    if (index === 1) return place === second || walks.canReach(place, second);
    const start = index === 0 ? first : second;
    const loop = getOutermost(first) === getOutermost(second) ? start.loop : getOutermost(start);
    return loop ? isWithin(place, loop) : place === start;
  };
  for (const walk of walks.walk([[first, first, second]], isInside)) {
    const [a, b, c] = walk.at;
    if (a === first && b === second && c === second) return listLetters(walk);
  }
  return null;
}

/** Gives a text that leads to a place, through the group that must have taken part. */
function findOpening(
  { origin, search, captures }: PatternGraph,
  walks: PlaceWalks,
  place: Place,
): Word | null {
  const [needed] = (place.needed && captures.get(place.needed)) ?? [];
  const before = needed && walks.findWay(origin, needed);
  const after = needed && walks.findWay(needed, place);
  if (before && after) return [...before, ...after];
  return walks.findWay(origin, place) ?? walks.findWay(search, place);
}

/** Two ways part in an alternative, or in where one round ends and the next begins. */
function getAmbiguityKind([first, second]: readonly Exit[]): RedosFindingKind {
  return first?.to.alternative === second?.to.alternative
    ? "repetition-ambiguity"
    : "ambiguous-repeated-alternation";
}

function getOverlapKind(first: Place, second: Place): RedosFindingKind {
  if (first.reference || second.reference) return "backreference-replay-ambiguity";
  if (first.loop?.isBounded || second.loop?.isBounded) return "bounded-suffix-retry";
  const areNeighbours = first.exits.some((exit) => exit.to === second);
  return areNeighbours ? "adjacent-repetition-overlap" : "nested-search-retry";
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
