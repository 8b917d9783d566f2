/*
 * Turns a parsed pattern into nested closures and runs them over a text, counting steps to show
 * how much going back that text costs. Each matcher gets a place and a `next`, calls `next` with
 * the place it has reached, and on false tries its other ways, so the call stack holds all open
 * choices. The closures share text, captures, steps and limit, which each run sets anew. The
 * result is a cost and doesn't tell whether anything matched.
 */
import type { Token } from "@sievelab/regex-parser";
import type { Characters } from "./character-samples.ts";
import type { Lengths, Part, PatternParts, Repetition } from "./read-pattern.ts";

/** Tries to go on from a place in the text; false makes the caller try another way. */
type Next = (at: number) => boolean;
/**
 * True means that the part and all that `next` stands for have matched, so it is passed straight
 * up and no other way is tried.
 */
type Matcher = (at: number, next: Next) => boolean;

/** How many steps a run took; "endless" when it was stopped, "deep" when it ran out of stack. */
export type Trial = number | "endless" | "deep";

/** Made once: the stack that an error keeps would take longer than the whole run. */
const stepLimitError = new Error("The run took too many steps.");

/**
 * Builds a small engine that goes back like the real ones, and counts its steps. It knows no shortcuts, so it can take
 * longer than they do, but it finds the same ways.
 */
export function createTrialEngine({ root, samples }: PatternParts) {
  const bits = new Map(samples.letters.map((letter, bit) => [letter, bit]));
  // One past the last letter's bit: what `at` gives before the start and behind the end. With
  // three letters, bits 0 to 2 are letters and 3 is the edge, so tables have four entries.
  const edge = samples.letters.length;
  // Filled at the first call during a run: a part that calls itself would otherwise be compiled
  // without end.
  const called = new Map<Part, Matcher>();
  /** Where the rounds of some repetitions have failed in the present text. */
  const memories: Set<number>[] = [];
  let text: number[] = [];
  let captures = new Map<Token, readonly [start: number, end: number]>();
  let steps = 0;
  let limit = 0;

  const at = (index: number) => text[index] ?? edge;

  function step(): void {
    if (++steps > limit) throw stepLimitError;
  }

  function compile(part: Part): Matcher {
    switch (part.type) {
      case "characters": {
        const takes = createTable(part.characters);
        return (index, next) => {
          step();
          return takes[at(index)] === 1 && next(index + 1);
        };
      }
      case "sequence":
        // Folds from the right, so that each part's `next` is the rest of the sequence. An empty
        // sequence goes on from where it stands.
        return part.parts.map(compile).reduceRight<Matcher>(
          (rest, first) => (index, next) => first(index, (end) => rest(end, next)),
          (index, next) => next(index),
        );
      case "choice": {
        const ways = part.parts.map(compile);
        return (index, next) => ways.some((way) => way(index, next));
      }
      case "repetition":
        return part.part.type === "characters"
          ? compileSpan(part, part.part.characters)
          : compileRepetition(part);
      case "capture": {
        const inner = compile(part.part);
        return (index, next) =>
          inner(index, (end) => {
            // Set before `next`, so that references further on see it. When `next` fails, the
            // capture of an earlier round comes back.
            const before = captures.get(part.group);
            captures.set(part.group, [index, end]);
            if (next(end)) return true;
            if (before) captures.set(part.group, before);
            else captures.delete(part.group);
            return false;
          });
      }
      case "atomic":
        return compileAtomic(compile(part.part));
      case "look": {
        const find = part.behind ? compileBehind(part.part, part.behind) : compile(part.part);
        // `next` gets `index`, not the end that was found: a look takes no text.
        return (index, next) => find(index, () => true) !== part.isNegated && next(index);
      }
      case "condition": {
        const [test, yes, no] = [part.test, ...part.parts].map(compile) as [
          Matcher,
          Matcher,
          Matcher,
        ];
        // The test decides once. If the chosen branch fails, the other is not tried.
        return (index, next) => (test(index, () => true) ? yes : no)(index, next);
      }
      case "has-captured":
        return (index, next) => captures.has(part.group) && next(index);
      case "reference":
        return (index, next) => {
          const capture = captures.get(part.group);
          if (!capture) return part.isOptional && next(index);
          const [start, end] = capture;
          for (let offset = 0; offset < end - start; offset++) {
            step();
            if (at(index + offset) !== at(start + offset)) return false;
          }
          return next(index + end - start);
        };
      case "call":
        return (index, next) => {
          // Counted, so that a call that comes back to itself without taking a letter still
          // reaches the limit.
          step();
          const target = part.readTarget();
          let matcher = called.get(target);
          if (!matcher) {
            matcher = compile(target);
            called.set(target, matcher);
          }
          return matcher(index, next);
        };
      case "anchor": {
        const pairs = part.pairs.map((pair) => [createTable(pair.before), createTable(pair.after)]);
        return (index, next) =>
          pairs.some(([before, after]) => before?.[at(index - 1)] && after?.[at(index)]) &&
          next(index);
      }
    }
  }

  /** Repeats single characters without going deeper for each. */
  function compileSpan({ from, to, behavior }: Repetition, characters: Characters): Matcher {
    const takes = createTable(characters);
    return (index, next) => {
      const most = Math.min(to, text.length - index);
      const isNext = (count: number) => {
        step();
        return takes[at(index + count)] === 1;
      };
      let count = 0;
      // Lazy takes just the `from` letters it must; the others take all they can, at most to the
      // end of the text.
      while (count < (behavior === "lazy" ? from : most) && isNext(count)) count++;
      if (count < from) return false;
      if (behavior === "possessive") return next(index + count);
      if (behavior === "lazy") {
        while (!next(index + count)) {
          if (count >= most || !isNext(count)) return false;
          count++;
        }
        return true;
      }
      // Gives back one letter at a time. An unbounded greedy span on "aaa!" that takes only "a"
      // costs four steps to read and, if `next` keeps failing, four more for the counts 3, 2, 1
      // and 0.
      for (; count >= from; count--) {
        step();
        if (next(index + count)) return true;
      }
      return false;
    };
  }

  function compileRepetition(repetition: Repetition): Matcher {
    const { part, from, to, behavior, remembersFailures } = repetition;
    const inner = compile(part);
    const failures = new Set<number>();
    if (remembersFailures) memories.push(failures);
    const round = (count: number, index: number, next: Next): boolean => {
      step();
      const goOn = () => {
        // The memory holds places, not counts, so it applies only once the required rounds are
        // done. It bars another round from there, while `leave` is still tried.
        if (count >= to || (count >= from && failures.has(index))) return false;
        const isFound = inner(index, (end) => {
          // Of the rounds that need not be, one that takes nothing is the last.
          return end === index && count >= from ? next(end) : round(count + 1, end, next);
        });
        if (!isFound && remembersFailures && count >= from) failures.add(index);
        return isFound;
      };
      const leave = () => count >= from && next(index);
      return behavior === "lazy" ? leave() || goOn() : goOn() || leave();
    };
    const matcher: Matcher = (index, next) => round(0, index, next);
    return behavior === "possessive" ? compileAtomic(matcher) : matcher;
  }

  function compileAtomic(inner: Matcher): Matcher {
    // The inner `next` accepts the first end it is given, which closes all ways inside. The real
    // `next` runs afterwards, so its failure can't reopen them.
    return (index, next) => {
      let end = -1;
      const isFound = inner(index, (found) => {
        end = found;
        return true;
      });
      return isFound && next(end);
    };
  }

  function compileBehind(part: Part, { shortest, longest }: Lengths): Matcher {
    const inner = compile(part);
    return (index, next) => {
      const first = Math.max(0, index - longest);
      // Tries the nearest start first: at 10, with lengths 2 to 4, these are 8, 7 and 6. The part
      // must end exactly at `index`; too close to the start of the text, the loop doesn't run.
      for (let start = index - shortest; start >= first; start--) {
        if (inner(start, (end) => end === index)) return next(index);
      }
      return false;
    };
  }

  function createTable(characters: Characters): Uint8Array {
    return Uint8Array.from({ length: edge + 1 }, (_, bit) =>
      Number((characters >> BigInt(bit)) & 1n),
    );
  }

  const match = compile(root);

  /** Searches from each place of the text until it matches, or only at one. */
  return (searched: string, stepLimit: number, only?: number): Trial => {
    text = Array.from(searched, (letter) => bits.get(letter) ?? 0);
    steps = 0;
    limit = stepLimit;
    // What failed in one text says nothing about another. Within a run the memories stay from one
    // start to the next.
    for (const memory of memories) memory.clear();
    try {
      // Goes up to the text's length itself, so that an empty match at the end is tried too. Steps
      // add up over all starts.
      for (let start = only ?? 0; start <= (only ?? text.length); start++) {
        captures = new Map();
        if (match(start, () => true)) break;
      }
    } catch (error) {
      if (error === stepLimitError) return "endless";
      // Each open `next` takes stack, and running out of it throws a RangeError.
      if (error instanceof RangeError) return "deep";
      throw error;
    }
    return steps;
  };
}
