/*
 * Interprets a compiled program over the text with a stack of its own instead of recursion. Each
 * instruction either goes on to the next or fails, and a failure takes the newest entry off the
 * stack: a choice to resume, or an old slot value to put back first. When no choice is left, the
 * search moves to another start; on a match the result is stored and, for a global search, the
 * next search begins behind it. Slots hold captures, loop counters and saved positions, and
 * instructions rely on the exact width and order of their operands.
 */
import { ASSERTIONS, FOLDINGS, Operation, type Program } from "../program/operations.ts";
import { Answer, lastPlaceFor, mayContain, widthAt, widthOfPair } from "../program/set-table.ts";
import { foldAsciiCase, foldCase } from "../unicode/case-folding.ts";
import { clusterEnd, composedEnds } from "../unicode/grapheme-clusters.ts";
import { codePointAt, goBack, stepBack } from "../unicode/text.ts";
import { assertionHolds } from "./assertions.ts";
import { createMachine, growStack, type Machine, storeMatch, takeOffsets } from "./machine.ts";
import { findFirstRun, nextStart, skipRun } from "./search-start.ts";

// Local constants: the host turns their fields into numbers, which it does not do for an import. The
// switch below is several times slower without that.
const Op = Operation;
const { INSIDE, OUTSIDE } = Answer;

/** So many VISIT instructions a search runs without looking anything up; most searches end before. */
const FREE_VISITS = 1000;

/**
 * Finds the first match or all of them, one after the other as `Matcher.find` does, and gives the start
 * and end of each group of each match, -1 and -1 for a group that took no part.
 */
export function findMatches(
  program: Program,
  string: string,
  isGlobal: boolean,
): Int32Array<ArrayBuffer> {
  // The machine is made for this one call; `runProgram` stores the matches in it, and they are
  // taken out once it returns.
  const machine = createMachine(program, string);
  runProgram(machine, isGlobal);
  return takeOffsets(machine);
}

function runProgram(machine: Machine, isGlobal: boolean): void {
  const { text, slots } = machine;
  const { code, table, visitSlot } = machine.program;
  const { pages, bits } = table;
  const end = text.length;
  // Growing replaces the array, so this local has to be assigned again after each `growStack`.
  let { stack } = machine;
  // An entry is a position and the instruction to go on with, or an old value and ~slot. Below it an
  // instruction may keep more numbers, which it takes off itself.
  stack[0] = 0;
  // The bottom entry leads to instruction 0, while an attempt begins at 1. It is never
  // overwritten, so resetting `height` to 2 is enough to have it back.
  stack[1] = 0;
  let height = 2;
  let visitsLeft = FREE_VISITS;
  const firstRun = findFirstRun(machine.program);
  // A new period makes the marks of earlier searches stale without clearing the tables.
  if (visitSlot >= 0) slots[visitSlot] = ++machine.visitPeriod;
  // Where the search for this match began, and the start that is tried.
  let from = 0;
  let start = nextStart(machine, 0, 0);
  // A start behind the end means that there is none left; `end` itself is still a start, for empty
  // matches.
  if (start > end) return;
  let position = start;
  let at = 1;

  for (;;) {
    // Inside this loop `continue` runs the next instruction and `break run` fails, which leads to
    // the unwinding below it.
    run: for (;;) {
      // Checked once for each instruction: the largest fixed push is four numbers, so 8 leaves
      // room. An instruction with an open number of pushes has to check again itself.
      if (height + 8 > stack.length) stack = growStack(machine);
      switch (code[at]!) {
        case Op.MATCH:
          slots[0] = start;
          slots[1] = position;
          storeMatch(machine);
          if (!isGlobal) return;
          machine.lastMatchEnd = position;
          machine.reached = position;
          // Behind an empty match the search moves on by one, or it would find the same match for
          // ever: an empty match at 3 goes on from 4, while `lastMatchEnd` stays 3.
          from = position === start ? position + 1 : position;
          if (from > end) return;
          start = nextStart(machine, from, from);
          if (start > end) return;
          visitsLeft = FREE_VISITS;
          if (visitSlot >= 0) slots[visitSlot] = ++machine.visitPeriod;
          position = start;
          height = 2;
          at = 1;
          continue;

        case Op.GIVE_UP:
          // Neither the visit period nor `visitsLeft` is renewed here: what failed at a position
          // from one start is not tried again from a later one.
          start = nextStart(machine, skipRun(machine, firstRun, start), from);
          if (start > end) return;
          position = start;
          height = 2;
          at = 1;
          continue;

        case Op.FAIL:
          break run;

        case Op.UNIT:
          if (position >= end || text[position] !== code[at + 1]) break run;
          position++;
          at += 2;
          continue;

        case Op.UNITS: {
          const count = code[at + 1]!;
          // Checked for the whole run of units at once, so the loop needs no test of the end.
          if (position + count > end) break run;
          for (let index = 0; index < count; index++) {
            if (text[position + index] !== code[at + 2 + index]) break run;
          }
          position += count;
          at += 2 + count;
          continue;
        }

        case Op.SET: {
          if (position >= end) break run;
          const unit = text[position]!;
          const set = code[at + 1]!;
          // A lookup in two steps: the high byte picks the page within the set, the low byte the
          // answer on it. For set 512 and unit 0x0141 that is `pages[513]`, then entry 0x41.
          const answer = bits[pages[set | (unit >> 8)]! | (unit & 255)]!;
          if (answer === OUTSIDE) break run;
          if (answer === INSIDE) {
            position++;
          } else {
            // Neither inside nor outside: the unit alone does not decide, and a width of 0 means
            // that the set does not match here.
            const width = widthOfPair(table, set, text, position);
            if (width === 0) break run;
            position += width;
          }
          at += 2;
          continue;
        }

        case Op.SET_TIMES: {
          const set = code[at + 1]!;
          // Counts characters, not code units: a surrogate pair uses up one round and moves two
          // units.
          for (let count = code[at + 2]!; count > 0; count--) {
            if (position >= end) break run;
            const unit = text[position]!;
            const answer = bits[pages[set | (unit >> 8)]! | (unit & 255)]!;
            if (answer === OUTSIDE) break run;
            if (answer === INSIDE) {
              position++;
            } else {
              const width = widthOfPair(table, set, text, position);
              if (width === 0) break run;
              position += width;
            }
          }
          at += 3;
          continue;
        }

        case Op.SET_POSSESSIVE:
        case Op.SET_GREEDY: {
          const set = code[at + 1]!;
          const most = code[at + 2]!;
          const lowest = position;
          // In code units: each pair that is taken moves it on by one.
          let limit = end - position > most ? position + most : end;
          while (position < limit) {
            const unit = text[position]!;
            const answer = bits[pages[set | (unit >> 8)]! | (unit & 255)]!;
            if (answer === INSIDE) {
              position++;
              continue;
            }
            if (answer === OUTSIDE) break;
            const width = widthOfPair(table, set, text, position);
            if (width === 0) break;
            position += width;
            // With `most` 2 from position 0, a pair moves the position to 2 and the limit to 3, so
            // one more character still fits.
            if (width === 2 && limit < end) limit++;
          }
          // Possessive: no entry is pushed, so what was taken is never given back.
          if (code[at] === Op.SET_POSSESSIVE) {
            at += 3;
            continue;
          }
          const following = code[at + 3]!;
          at += 4;
          if (following >= 0) {
            // Goes straight back to the last place where the following part could begin, instead
            // of failing there step by step.
            position = lastPlaceFor(table, following, text, lowest, position);
            if (position < 0) break run;
          }
          // One entry of three numbers stands for all shorter lengths. Unwinding takes the upper
          // two and resumes at SET_GREEDY_BACK, which takes off `lowest` itself. At `lowest`
          // nothing shorter is left.
          if (position > lowest) {
            stack[height] = lowest;
            stack[height + 1] = position;
            stack[height + 2] = at;
            height += 3;
          }
          at += 3;
          continue;
        }

        case Op.SET_GREEDY_BACK: {
          const lowest = stack[--height]!;
          // Gives back one character. From 3 with `lowest` 0 the places tried are 2, 1 and 0, each
          // time with the entry pushed anew until 0 is reached.
          position = stepBack(text, lowest, position);
          const following = code[at + 2]!;
          if (following >= 0) {
            position = lastPlaceFor(table, following, text, lowest, position);
            if (position < 0) break run;
          }
          if (position > lowest) {
            stack[height] = lowest;
            stack[height + 1] = position;
            stack[height + 2] = at;
            height += 3;
          }
          at += 3;
          continue;
        }

        case Op.SET_LAZY: {
          const most = code[at + 2]!;
          // `limit` counts how many more may be taken.
          let limit = most;
          const following = code[at + 3]!;
          at += 4;
          if (following >= 0) {
            // `at` already points to the SET_LAZY_MORE behind this instruction, and the set is
            // read from there.
            const set = code[at + 1]!;
            // Takes characters for as long as the following part cannot begin here; if the set or
            // the limit ends first, there is no match this way.
            while (!mayContain(table, following, text, position)) {
              const width = limit === 0 ? 0 : widthAt(table, set, text, position);
              if (width === 0) break run;
              position += width;
              limit--;
            }
          }
          // Pushed even when the limit is used up: SET_LAZY_MORE then finds a width of 0 and
          // fails.
          stack[height] = limit;
          stack[height + 1] = position;
          stack[height + 2] = at;
          height += 3;
          at += 3;
          continue;
        }

        case Op.SET_LAZY_MORE: {
          let limit = stack[--height]!;
          const set = code[at + 1]!;
          const following = code[at + 2]!;
          // At least one character is taken before the following part is asked about, since the
          // present place has already failed.
          do {
            const width = limit === 0 ? 0 : widthAt(table, set, text, position);
            if (width === 0) break run;
            position += width;
            limit--;
          } while (following >= 0 && !mayContain(table, following, text, position));
          stack[height] = limit;
          stack[height + 1] = position;
          stack[height + 2] = at;
          height += 3;
          at += 3;
          continue;
        }

        case Op.JUMP:
          at = code[at + 1]!;
          continue;

        case Op.FORK:
          // The branch right behind is tried first; the target waits on the stack with the same
          // position.
          stack[height] = position;
          stack[height + 1] = code[at + 1]!;
          height += 2;
          at += 2;
          continue;

        case Op.FORK_BY_SET: {
          const behind = code[at + 1]!;
          const atTarget = code[at + 3]!;
          // A branch that cannot begin with the next character is left out at once. If only one
          // can, no entry is pushed; a negative set means that nothing is known and the branch
          // must be tried.
          if (behind >= 0 && !mayContain(table, behind, text, position)) {
            at = code[at + 2]!;
            continue;
          }
          if (atTarget < 0 || mayContain(table, atTarget, text, position)) {
            stack[height] = position;
            stack[height + 1] = code[at + 2]!;
            height += 2;
          }
          at += 4;
          continue;
        }

        case Op.BRANCH_BY_SET: {
          if (position < end) {
            const unit = text[position]!;
            const set = code[at + 1]!;
            const answer = bits[pages[set | (unit >> 8)]! | (unit & 255)]!;
            if (
              answer === INSIDE ||
              (answer !== OUTSIDE && widthOfPair(table, set, text, position) > 0)
            ) {
              // The character alone decides between the two ways, so neither is kept as a choice.
              at += 3;
              continue;
            }
          }
          at = code[at + 2]!;
          continue;
        }

        case Op.MARK_POSITION:
          // Written without an undo entry, unlike SAVE_POSITION: the mark stays as it is when the
          // run backtracks.
          slots[code[at + 1]!] = position;
          at += 2;
          continue;

        case Op.SAVE_POSITION: {
          const slot = code[at + 1]!;
          stack[height] = slots[slot]!;
          // The complement is negative even for slot 0, which is how unwinding tells an old value
          // from an instruction.
          stack[height + 1] = ~slot;
          height += 2;
          slots[slot] = position;
          at += 2;
          continue;
        }

        case Op.CAPTURE: {
          const slot = code[at + 1]!;
          stack[height] = slots[slot]!;
          stack[height + 1] = ~slot;
          stack[height + 2] = slots[slot + 1]!;
          stack[height + 3] = ~(slot + 1);
          height += 4;
          // Start and end change together, and only when the group closes. Until then a back
          // reference sees the group's previous text.
          slots[slot] = slots[code[at + 2]!]!;
          slots[slot + 1] = position;
          at += 3;
          continue;
        }

        case Op.KEEP_CAPTURE: {
          const group = code[at + 1]!;
          const kept = code[at + 2]!;
          // Keeps the first capture that qualifies: once `kept` is filled, later rounds leave it
          // alone. Only its start gets an undo entry, because the end is not read while the start
          // is negative.
          if (slots[kept]! < 0 && slots[code[at + 3]!]! > code[at + 4]!) {
            stack[height] = -1;
            stack[height + 1] = ~kept;
            height += 2;
            slots[kept] = slots[group]!;
            slots[kept + 1] = slots[group + 1]!;
          }
          at += 5;
          continue;
        }

        case Op.RESTORE_CAPTURE: {
          const group = code[at + 1]!;
          const kept = code[at + 2]!;
          // A negative start means that nothing was kept, and the group stays as it is.
          if (slots[kept]! >= 0) {
            slots[group] = slots[kept]!;
            slots[group + 1] = slots[kept + 1]!;
            slots[kept] = -1;
          }
          at += 3;
          continue;
        }

        case Op.LOOP_START: {
          const count = code[at + 1]!;
          const start = code[at + 2]!;
          // The values of a surrounding round are saved, so a nested loop can start again from 0
          // and backtracking still finds the old count.
          stack[height] = slots[count]!;
          stack[height + 1] = ~count;
          stack[height + 2] = slots[start]!;
          stack[height + 3] = ~start;
          height += 4;
          slots[count] = 0;
          at += 3;
          continue;
        }

        case Op.LOOP_GREEDY:
        case Op.LOOP_LAZY: {
          const count = code[at + 1]!;
          const start = code[at + 2]!;
          const rounds = slots[count]!;
          const behind = code[at + 5]!;
          // The last round took nothing, and another would take nothing either; leaving here keeps
          // a loop such as `(?:a?)*` finite.
          if (rounds > code[at + 6]! && slots[start] === position) {
            at = behind;
            continue;
          }
          // For {2,3} rounds 0 and 1 go on without a choice, at 2 both ways are open, and at 3 the
          // loop is left.
          if (rounds >= code[at + 3]!) {
            if (rounds >= code[at + 4]!) {
              at = behind;
              continue;
            }
            stack[height] = position;
            height += 2;
            if (code[at] === Op.LOOP_LAZY) {
              // Lazy and greedy differ only in which way waits on the stack: here another round,
              // below the way out.
              stack[height - 1] = at + 7;
              at = behind;
              continue;
            }
            stack[height - 1] = behind;
          }
          at += 7;
          continue;
        }

        case Op.LOOP_ROUND: {
          const count = code[at + 1]!;
          const start = code[at + 2]!;
          stack[height] = slots[count]!;
          stack[height + 1] = ~count;
          stack[height + 2] = slots[start]!;
          stack[height + 3] = ~start;
          height += 4;
          // The start is noted along with the count, so the next loop test can tell whether this
          // round moved.
          slots[count] = slots[count]! + 1;
          slots[start] = position;
          at += 3;
          continue;
        }

        case Op.MARK_CHOICES:
          slots[code[at + 1]!] = height;
          at += 2;
          continue;

        case Op.COMMIT:
          // Drops every choice made since the mark. Old slot values stacked above it go too, so
          // later backtracking no longer puts those back.
          height = slots[code[at + 1]!]!;
          at += 2;
          continue;

        case Op.COMMIT_AND_FAIL:
          // The choices inside are dropped first, so the failure reaches what was stacked before
          // the mark.
          height = slots[code[at + 1]!]!;
          break run;

        case Op.NOTE_END:
          // Read by `assertionHolds` when it tests a cluster boundary.
          machine.reached = position;
          at++;
          continue;

        case Op.RETURN_TO:
          position = slots[code[at + 1]!]!;
          at += 2;
          continue;

        case Op.STEP_BACK:
          position -= code[at + 1]!;
          if (position < 0) break run;
          at += 2;
          continue;

        case Op.LOOK_BACK: {
          const isByCodePoint = code[at + 4] === 1;
          const least = code[at + 2]!;
          const most = code[at + 3]!;
          // The slot gets the farthest start, the position the nearest: with 1 to 3 units at
          // position 5 these are 2 and 4, and LOOK_BACK_MORE then tries 4, 3 and 2.
          slots[code[at + 1]!] = isByCodePoint
            ? goBack(text, position, most)
            : (position - most) | 0;
          position = isByCodePoint ? goBack(text, position, least) : (position - least) | 0;
          at += 5;
          continue;
        }

        case Op.LOOK_BACK_MORE: {
          const lowest = slots[code[at + 1]!]!;
          // A farthest start before the text is negative, so the position needs its own test
          // against 0.
          if (position < 0 || position < lowest) break run;
          // The next start farther back is stacked before this one is tried, and comes back to
          // this same instruction.
          stack[height] = code[at + 2] === 1 ? stepBack(text, 0, position) : position - 1;
          stack[height + 1] = at;
          height += 2;
          at += 3;
          continue;
        }

        case Op.EXPECT_POSITION:
          // What was matched looking back has to end exactly at the position noted in the slot.
          if (position !== slots[code[at + 1]!]) break run;
          at += 2;
          continue;

        case Op.BACK_REFERENCE: {
          const slot = code[at + 1]!;
          const behind = referenceEnd(
            text,
            slots[slot]!,
            slots[slot + 1]!,
            position,
            code[at + 2]!,
          );
          // A group that took no part has a negative start and fails here, while an empty group
          // matches without moving.
          if (behind < 0) break run;
          position = behind;
          at += 3;
          continue;
        }

        case Op.ASSERT_END: {
          // At the end of the text 0 stands in, which passes the quick test and leaves the answer
          // to `assertionHolds`.
          const unit = position < end ? text[position]! : 0;
          // Most characters rule out at once that anything ends here.
          if (unit > 0x0d && unit !== 0x85 && unit !== 0x2028 && unit !== 0x2029) break run;
          if (!assertionHolds(ASSERTIONS[code[at + 1]!]!, machine, position)) break run;
          at += 2;
          continue;
        }

        case Op.ASSERT:
          if (!assertionHolds(ASSERTIONS[code[at + 1]!]!, machine, position)) break run;
          at += 2;
          continue;

        case Op.WORD_BOUNDARY: {
          const set = code[at + 1]!;
          const before = position > 0 ? text[position - 1]! : 0;
          const behind = position < end ? text[position]! : 0;
          const assertion = ASSERTIONS[code[at + 2]!]!;
          if (before < 0x300 && behind < 0x300) {
            // For two low units the table is enough: there is a boundary when their answers
            // differ. With a missing neighbour, 0 is looked up instead.
            const isBoundary =
              bits[pages[set | (before >> 8)]! | (before & 255)] !==
              bits[pages[set | (behind >> 8)]! | (behind & 255)];
            // For the two negated assertions this is false, so they pass when there is no
            // boundary.
            const isWanted = assertion === "wordBoundary" || assertion === "unicodeWordBoundary";
            if (isBoundary !== isWanted) break run;
          } else if (!assertionHolds(assertion, machine, position)) {
            break run;
          }
          at += 3;
          continue;
        }

        case Op.FORGET_VISITS:
          // A number not used before makes all marks under this slot stale at once.
          slots[code[at + 1]!] = ++machine.visitPeriod;
          at += 2;
          continue;

        case Op.EXPECT_PROGRESS:
          // Beyond the given number of rounds, one that ends where it began fails instead of going
          // on.
          if (slots[code[at + 1]!]! > code[at + 3]! && slots[code[at + 2]!] === position) break run;
          at += 4;
          continue;

        case Op.SKIP_VISIT: {
          const isFree = slots[code[at + 1]!]! < code[at + 3]! || slots[code[at + 2]!] === position;
          // 4 is the length of this instruction and 7 also steps over the VISIT of 3 behind it.
          at += isFree ? 7 : 4;
          continue;
        }

        case Op.VISIT: {
          if (visitsLeft > 0) {
            // Visits in this phase leave no mark, so a place may be run once more later; that
            // costs time but changes no result.
            visitsLeft--;
          } else {
            const number = code[at + 2]!;
            const period = slots[code[at + 1]!]!;
            machine.visits[number] ??= new Int32Array(end + 1);
            const visits = machine.visits[number]!;
            // The same instruction at the same position in the same period has been tried before
            // and led to no match. This keeps patterns with nested repetition from trying the same
            // places over and over.
            if (visits[position] === period) break run;
            visits[position] = period;
          }
          at += 3;
          continue;
        }

        case Op.LINE_BREAK: {
          const unit = position < end ? text[position]! : 0;
          const isBreak =
            (unit >= 0x0a && unit <= 0x0d) || unit === 0x85 || unit === 0x2028 || unit === 0x2029;
          if (!isBreak) break run;
          position++;
          at++;
          if (unit === 0x0d && position < end && text[position] === 0x0a) {
            // CR LF is taken whole first. From position 0 the run goes on at 2, with 1 as the
            // choice left for stopping behind the CR.
            stack[height] = position;
            stack[height + 1] = at;
            height += 2;
            position++;
          }
          continue;
        }

        case Op.COMPOSED_SET: {
          if (position >= end) break run;
          const ends = composedEnds(text, position, table.sets[code[at + 1]! >> 8]!);
          if (ends.length === 0) break run;
          at += 2;
          // Pushed in reverse so that they come off in list order: ends 5, 4 and 3 are tried as 5,
          // then 4, then 3.
          for (const shorter of ends.slice(1).reverse()) {
            // The number of ends is open, so the check at the top of the loop does not cover these
            // pushes.
            if (height + 8 > stack.length) stack = growStack(machine);
            stack[height] = shorter;
            stack[height + 1] = at;
            height += 2;
          }
          position = ends[0]!;
          continue;
        }

        case Op.CLUSTER:
          if (position >= end) break run;
          position = clusterEnd(text, position);
          at++;
          continue;

        default:
          throw new Error(`Unknown instruction ${code[at]}`);
      }
    }

    // Old values are put back newest first, until a choice turns up. A slot that went from 2 to 5
    // to 7 gets 5 and then 2. `position` carries the old value for a moment and ends as the
    // choice's own.
    do {
      height -= 2;
      position = stack[height]!;
      at = stack[height + 1]!;
      if (at < 0) slots[~at] = position;
    } while (at < 0);
  }
}

/** Where the text that repeats a group's text at a position ends, or -1. */
function referenceEnd(
  text: Uint16Array,
  start: number,
  end: number,
  position: number,
  folding: number,
): number {
  const length = end - start;
  // Tested before any folding, so a group without part or one too long for the rest of the text
  // gives -1.
  if (start < 0 || position + length > text.length) return -1;
  if (FOLDINGS[folding] === "none") {
    for (let index = 0; index < length; index++) {
      if (text[start + index] !== text[position + index]) return -1;
    }
    return position + length;
  }
  const fold = FOLDINGS[folding] === "ascii" ? foldAsciiCase : foldCase;
  let wantedAt = start;
  let foundAt = position;
  // Java compares as many code points as the group has code units. Behind a surrogate pair it thus looks
  // beyond the group, and fails altogether at the end of the text.
  for (let left = length; left > 0; left--) {
    if (foundAt >= text.length) throw new Error(`index ${foundAt}, length ${text.length}`);
    const wanted = codePointAt(text, wantedAt);
    const found = codePointAt(text, foundAt);
    // Equal code points skip the folding, which is needed only when they differ.
    if (wanted !== found && fold(wanted) !== fold(found)) return -1;
    wantedAt += wanted > 0xffff ? 2 : 1;
    foundAt += found > 0xffff ? 2 : 1;
  }
  // The end is reckoned from the group's length in code units, not from where `foundAt` stopped.
  return position + length;
}
