import type { Span, Token } from "@sievelab/regex-parser";
import type { Characters } from "./character-samples.ts";
import type { Anchor, Part, PatternParts, Repetition } from "./read-pattern.ts";

/** A repetition without a bound, or with one so high that an attacker has use for it. */
export interface Loop {
  /** From the repeated token to the end of its quantifier. */
  span: Span;
  isBounded: boolean;
  /** Its rounds don't double the work, but what is repeated within them still can take a power of the text's length. */
  remembersFailures: boolean;
  parent: Loop | null;
}

/** A spot in the pattern that takes one character of the text. */
export interface Place {
  characters: Characters;
  /** The innermost loop around it. */
  loop: Loop | null;
  /** The alternative it stands in. */
  alternative: Part | null;
  /** Takes what this group has captured. */
  reference: Token | null;
  /** The match comes here only when this group has taken part. */
  needed: Token | null;
  exits: Exit[];
}

/** One way from a place to the next one that takes a character; there can be several between two places. */
export interface Exit {
  to: Place;
  /** Something stands between them that takes no character and can fail. */
  isConditional: boolean;
}

/** The pattern as places and the ways between them. */
export interface PatternGraph {
  places: Place[];
  /** The text's start. */
  origin: Place;
  /** The text before the match: a search begins anew at each of its characters. */
  search: Place;
  /** The places in each captured group. */
  captures: ReadonlyMap<Token, readonly Place[]>;
  /** The pattern is so large that parts of it are missing. */
  isCut: boolean;
}

/** A point between parts; a place follows those that hold one. */
interface Junction {
  place: Place | null;
  next: { to: Junction; condition: Anchor | "look" | null }[];
}

/** Rounds that must be are written out up to here, so that a way through the pattern has them all. */
const MOST_WRITTEN = { letter: 64, group: 3 };
const MOST_PLACES = 1500;
/** How deep calls of groups by themselves are followed. */
const DEEPEST_CALL = 2;
/** How often one junction is passed on the way from a place; twice tells that there is a choice. */
const MOST_WAYS = 4;

export function createPatternGraph({ root, samples }: PatternParts): PatternGraph {
  const places: Place[] = [];
  const junctions: Junction[] = [];
  const captures = new Map<Token, readonly Place[]>();
  let loop: Loop | null = null;
  let alternative: Part | null = null;
  let needed: Token | null = null;
  let callDepth = 0;
  let isCut = false;

  function connect(
    from: Junction,
    to: Junction,
    condition: Anchor | "look" | null = null,
  ): Junction {
    from.next.push({ to, condition });
    return to;
  }

  const pass = (from: Junction, condition: Anchor | "look" | null = null) =>
    connect(from, { place: null, next: [] }, condition);

  function addPlace(from: Junction, characters: Characters, reference: Token | null): Junction {
    if (places.length >= MOST_PLACES) {
      isCut = true;
      return { place: null, next: [] };
    }
    const place = { characters, loop, alternative, reference, needed, exits: [] };
    places.push(place);
    const junction = connect(from, { place, next: [] });
    junctions.push(junction);
    return junction;
  }

  function add(from: Junction, part: Part): Junction {
    switch (part.type) {
      case "characters":
        return addPlace(from, part.characters, null);
      case "sequence":
        return part.parts.reduce(add, from);
      case "choice": {
        const end: Junction = { place: null, next: [] };
        const outer = alternative;
        for (const way of part.parts) {
          alternative = way;
          connect(add(pass(from), way), end);
        }
        alternative = outer;
        return end;
      }
      case "repetition":
        return addRepetition(from, part);
      case "capture": {
        const first = places.length;
        const end = add(from, part.part);
        captures.set(part.group, places.slice(first));
        return end;
      }
      case "atomic":
        return add(from, part.part);
      case "look":
        add(pass(from), part.part);
        return pass(from, "look");
      case "condition": {
        const { test, parts } = part;
        add(pass(from), test);
        const outer = needed;
        if (test.type === "has-captured") needed = test.group;
        const end = add(pass(from), parts[0]);
        needed = outer;
        return connect(add(pass(from), parts[1]), pass(end));
      }
      case "reference": {
        const characters = unite(captures.get(part.group) ?? []);
        if (!part.isVariable) return addPlace(from, characters, part.group);
        const outer = loop;
        loop = { span: part.span, isBounded: false, remembersFailures: false, parent: loop };
        const start = pass(from);
        const end = addPlace(start, characters, part.group);
        connect(end, start);
        loop = outer;
        return end;
      }
      case "call": {
        if (callDepth >= DEEPEST_CALL) return { place: null, next: [] };
        callDepth++;
        const end = add(from, part.readTarget());
        callDepth--;
        return end;
      }
      case "anchor":
        return pass(from, part);
      case "has-captured":
        return from;
    }
  }

  function addRepetition(
    from: Junction,
    { part, from: least, to: most, span, remembersFailures }: Repetition,
  ): Junction {
    const limit = MOST_WRITTEN[part.type === "characters" ? "letter" : "group"];
    const written = least > limit ? 0 : Math.max(0, least - 1);
    let start = from;
    for (let round = 0; round < written; round++) start = add(start, part);
    const before = start;
    const outer = loop;
    const isLoop = most - written > 1;
    if (isLoop) {
      const isBounded = most !== Number.POSITIVE_INFINITY;
      loop = { span, isBounded, remembersFailures, parent: loop };
    }
    start = pass(start);
    const end = add(start, part);
    if (isLoop) connect(end, start);
    // Which rounds are the empty ones is one more choice, where there must be many.
    if (least - written > 1 && canPass(start, end)) connect(end, start);
    loop = outer;
    const after = pass(end);
    if (least === 0) connect(before, after);
    return after;
  }

  /**
   * Lists every way on, each through its own junctions. One is passed twice at most: before a round ends early, and
   * again where the next one begins late.
   */
  function listExits(from: Junction, characters: Characters): Exit[] {
    const exits: Exit[] = [];
    const passes = new Map<Junction, number>();
    const passed: Junction[] = [];
    const walk = (at: Junction, anchors: readonly Anchor[], isLook: boolean) => {
      passed.push(at);
      for (const { to, condition } of at.next) {
        const all = typeof condition === "object" && condition ? [...anchors, condition] : anchors;
        const { place } = to;
        if (place) {
          if (all.every((anchor) => canHold(anchor, characters, place.characters))) {
            exits.push({ to: place, isConditional: isLook || all.length > 0 });
          }
          continue;
        }
        const count = passes.get(to) ?? 0;
        if (count >= MOST_WAYS || passed.indexOf(to) !== passed.lastIndexOf(to)) continue;
        passes.set(to, count + 1);
        walk(to, all, isLook || condition === "look");
      }
      passed.pop();
    };
    walk(from, [], false);
    return exits;
  }

  const start: Junction = { place: null, next: [] };
  const outside = { loop: null, alternative: null, reference: null, needed: null, exits: [] };
  const rest: Place = { ...outside, characters: samples.all | samples.edge };
  connect(add(start, root), { place: rest, next: [] });
  for (const junction of junctions) {
    if (junction.place) junction.place.exits = listExits(junction, junction.place.characters);
  }
  const origin = {
    ...outside,
    characters: samples.edge,
    exits: listExits(start, samples.edge),
  };
  const search: Place = { ...outside, characters: samples.all };
  search.exits = [{ to: search, isConditional: false }, ...listExits(start, samples.all)];
  return { places, origin, search, captures, isCut };
}

/** Whether a way leads there that takes no character. */
function canPass(from: Junction, to: Junction, seen = new Set<Junction>()): boolean {
  if (from === to) return true;
  if (seen.has(from)) return false;
  seen.add(from);
  return from.next.some((step) => !step.to.place && canPass(step.to, to, seen));
}

function canHold({ pairs }: Anchor, before: Characters, after: Characters): boolean {
  return pairs.some((pair) => (pair.before & before) !== 0n && (pair.after & after) !== 0n);
}

export function unite(places: readonly Place[]): Characters {
  return places.reduce((all, { characters }) => all | characters, 0n);
}

export function getOutermost({ loop }: Place): Loop | null {
  while (loop?.parent) loop = loop.parent;
  return loop;
}

export function isWithin(place: Place, loop: Loop): boolean {
  for (let outer = place.loop; outer; outer = outer.parent) if (outer === loop) return true;
  return false;
}
