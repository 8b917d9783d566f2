/*
 * Turns a parsed pattern into the instructions of a `Program` by walking the node tree from the
 * root. `writeNode` picks the writer for each kind of node and hands down `next`, from which forks
 * and repeats learn whether they can do without leaving a choice behind. Code, slots and the set
 * table grow in one shared `CodeWriter`, so the order of calls is the order of the instructions.
 * Repeats go to `writeRepeat`, which calls `writeNode` again for their bodies. At the end a hint
 * is derived from the tree that tells where a match can start.
 */
import type { Assertion, Node } from "../pattern/node.ts";
import type { ParsedPattern } from "../pattern/pattern-parser.ts";
import {
  ASSERTIONS,
  FOLDINGS,
  Operation as Op,
  type Program,
  Start,
} from "../source/operations.ts";
import { type CharSet, charRange, intersection, onlyChar } from "../unicode/char-set.ts";
import { unicodeWordChars, wordChars } from "../unicode/words.ts";
import { CodeWriter, leavesNothing } from "./code-writer.ts";
import { either, type FirstChars, firstChars, isKnown } from "./first-chars.ts";
import { writeRepeat } from "./repeat-compiler.ts";

export function compile(pattern: ParsedPattern): Program {
  const writer = new CodeWriter(pattern);
  writeNode(writer, pattern.root, "end");
  // `findStart` may still add a set to the table. That works because arguments are evaluated
  // before `finish` builds the table.
  return writer.finish(findStart(writer, pattern.root), pattern.hasWideSet);
}

/**
 * Goes down only through groups and the first items of sequences, which every match must pass, so
 * what it meets there holds for every match. Alternatives and repeats end the descent: `(ab|c)d`
 * stops at the alternatives and gets a set of a and c.
 */
function findStart(writer: CodeWriter, root: Node): Program["start"] {
  let first = root;
  while (first.kind === "group" || (first.kind === "sequence" && first.items.length > 0)) {
    if (first.kind === "sequence") {
      const [unit] = plainUnits(first.items, 0);
      if (unit !== undefined) return [Start.UNIT, unit];
      first = first.items[0]!;
    } else {
      first = first.body;
    }
  }
  if (first.kind === "assertion") {
    const { assertion } = first;
    if (assertion === "textStart") return [Start.TEXT_START, 0];
    if (assertion === "lineStart" || assertion === "unixLineStart") return [Start.LINE_START, 0];
  }
  // With "any" behind the root, a pattern that may match nothing has no known set: `a*` gives
  // "any" and so has to be tried anywhere.
  const chars = firstChars(root, "any");
  return isKnown(chars) ? [Start.SET, writer.setNumber(chars)] : [Start.ANYWHERE, 0];
}

/** Writes the code of a node; `next` says what the code behind it can begin with. */
export function writeNode(writer: CodeWriter, node: Node, next: FirstChars): void {
  switch (node.kind) {
    case "set":
      writeSet(writer, node.set);
      return;
    case "composedSet":
      writer.add(Op.COMPOSED_SET, writer.setNumber(node.set));
      return;
    case "sequence":
      writeSequence(writer, node.items, next);
      return;
    case "alternatives":
      writeAlternatives(writer, node.branches, next);
      return;
    case "group":
      if (node.number === 0) writeNode(writer, node.body, next);
      else writer.capture(node.number, () => writeNode(writer, node.body, next));
      return;
    case "atomic":
      // Nothing behind the body can send the match back into it, hence "end". In `(?>a*)a` the
      // inner repeat thus becomes SET_POSSESSIVE, although an a follows.
      writer.commit(node.body, () => writeNode(writer, node.body, "end"));
      return;
    case "repeat":
      writeRepeat(writer, node, next);
      return;
    case "lookahead":
      writeLook(writer, node, () => {
        writeNode(writer, node.body, "end");
        writer.noteEnd();
      });
      return;
    case "lookbehind":
      writeLook(writer, node, (position) => {
        // A fixed length in code units needs one step back and no slot. Otherwise the two
        // instructions share the slot `lowest` while they go through the possible starts.
        if (node.shortest === node.longest && !node.countsCodePoints) {
          writer.add(Op.STEP_BACK, node.shortest);
        } else {
          const lowest = writer.newSlot();
          const inCodePoints = Number(node.countsCodePoints);
          writer.add(Op.LOOK_BACK, lowest, node.shortest, node.longest, inCodePoints);
          writer.add(Op.LOOK_BACK_MORE, lowest, inCodePoints);
        }
        // The body has to end just where the look began, which the next instruction checks and
        // which can fail. With "end" instead of "any", a lazy `a{1,3}?` would take one character
        // and have no way to take more.
        writeNode(writer, node.body, "any");
        writer.add(Op.EXPECT_POSITION, position);
      });
      return;
    case "backReference":
      // `groupCount` includes the whole match: with one group it is 2, so a reference to group 2
      // can only fail.
      if (node.group >= writer.groupCount) writer.add(Op.FAIL);
      else writer.add(Op.BACK_REFERENCE, node.group * 2, FOLDINGS.indexOf(node.folding));
      return;
    case "assertion":
      writeAssertion(writer, node.assertion);
      return;
    case "lineBreak":
      writer.add(Op.LINE_BREAK);
      return;
    case "cluster":
      writer.add(Op.CLUSTER);
      return;
  }
}

/** Below this the word characters tell by themselves where words end; no marks stand there. */
const FIRST_MARK = 0x300;

function writeAssertion(writer: CodeWriter, assertion: Assertion): void {
  const index = ASSERTIONS.indexOf(assertion);
  switch (assertion) {
    case "wordBoundary":
    case "noWordBoundary":
      writeWordBoundary(writer, wordChars, index);
      return;
    case "unicodeWordBoundary":
    case "noUnicodeWordBoundary":
      writeWordBoundary(writer, unicodeWordChars, index);
      return;
    default:
      writer.add(Op.ASSERT, index);
  }
}

function writeWordBoundary(writer: CodeWriter, chars: CharSet, assertion: number): void {
  const plain = intersection(chars, charRange(0, FIRST_MARK - 1));
  writer.add(Op.WORD_BOUNDARY, writer.setNumber(plain), assertion);
}

/** A code point that is one code unit and can never be half of a surrogate pair. */
function isPlainUnit(codePoint: number): boolean {
  // The mask keeps the top five of sixteen bits, which are equal for 0xd800 to 0xdfff: 0xdbff is
  // refused, 0xe000 passes.
  return codePoint >= 0 && codePoint < 0x10000 && (codePoint & 0xf800) !== 0xd800;
}

function writeSet(writer: CodeWriter, set: CharSet): void {
  const only = onlyChar(set);
  if (isPlainUnit(only)) writer.add(Op.UNIT, only);
  else writer.add(Op.SET, writer.setNumber(set));
}

/**
 * `following` is filled from behind, so its entry k belongs to the item k places before the last.
 * Of three items, the last finds `next` at 0 and the first finds its entry at 2.
 */
function writeSequence(writer: CodeWriter, items: readonly Node[], next: FirstChars): void {
  // What follows each item, from the last one on.
  const following: FirstChars[] = [next];
  for (let index = items.length - 1; index > 0; index--) {
    following.push(firstChars(items[index]!, following.at(-1)!));
  }
  for (let index = 0; index < items.length; index++) {
    const units = plainUnits(items, index);
    if (units.length > 1) {
      writer.add(Op.UNITS, units.length, ...units);
      // The loop itself adds the last step. For `abc*` the units are a and b, as c stands inside a
      // repeat; index goes from 0 to 1 here and then to 2, the repeat.
      index += units.length - 1;
    } else {
      writeNode(writer, items[index]!, following[items.length - 1 - index]!);
    }
  }
}

/** The literal text that begins at an item. */
function plainUnits(items: readonly Node[], start: number): number[] {
  const units: number[] = [];
  for (let node = items[start]; node?.kind === "set"; node = items[start + units.length]) {
    const only = onlyChar(node.set);
    if (!isPlainUnit(only)) break;
    units.push(only);
  }
  return units;
}

/**
 * Each branch but the last begins with a fork to the next one and ends with a jump behind them
 * all. For `a|b|c` the first fork compares a with the set of b and c; as they don't overlap, it
 * becomes BRANCH_BY_SET and leaves no choice.
 */
function writeAlternatives(writer: CodeWriter, branches: readonly Node[], next: FirstChars): void {
  const firsts = branches.map((branch) => firstChars(branch, next));
  // What any branch behind this one can begin with.
  const later = firsts.slice();
  for (let index = later.length - 2; index >= 0; index--) {
    later[index] = either(later[index]!, later[index + 1]!);
  }
  const ends: number[] = [];
  branches.forEach((branch, index) => {
    if (index === branches.length - 1) {
      writeNode(writer, branch, next);
      return;
    }
    const fork = writer.fork(firsts[index]!, later[index + 1]!);
    writeNode(writer, branch, next);
    ends.push(writer.add(Op.JUMP, 0) + 1);
    writer.land(fork);
  });
  for (const end of ends) writer.land(end);
}

/**
 * Remembers the position, writes the body as a part of its own and then returns to that position,
 * since a look takes no text. A negative look fails when its body matches; when the body fails,
 * the fork goes on behind the look.
 */
function writeLook(
  writer: CodeWriter,
  node: Extract<Node, { kind: "lookahead" | "lookbehind" }>,
  writeBody: (position: number) => void,
): void {
  const position = writer.newSlot();
  writer.add(Op.MARK_POSITION, position);
  // Such a body leaves no choices to drop, so marking and committing can be left out. The height
  // of -1 is then never written into the code.
  const staysClean = leavesNothing(node.body) && node.kind === "lookahead" && !node.negative;
  const height = staysClean ? -1 : writer.newSlot();
  if (!staysClean) writer.add(Op.MARK_CHOICES, height);
  // The fork must come after MARK_CHOICES, so that COMMIT_AND_FAIL drops it too. If it stayed, the
  // failure would resume behind the look as if the body had not matched.
  const fork = node.negative ? writer.add(Op.FORK, 0) + 1 : 0;
  if (staysClean) writeBody(position);
  else writer.final(() => writeBody(position));
  if (node.negative) {
    writer.add(Op.COMMIT_AND_FAIL, height);
    writer.land(fork);
  } else {
    if (!staysClean) writer.add(Op.COMMIT, height);
    writer.add(Op.RETURN_TO, position);
  }
}
