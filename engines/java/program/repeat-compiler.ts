import { lengthRange } from "../pattern/length-range.ts";
import { type Node, UNBOUNDED } from "../pattern/node.ts";
import { Operation as Op } from "../source/operations.ts";
import { type CharSet, overlaps } from "../unicode/char-set.ts";
import type { CodeWriter } from "./code-writer.ts";
import { writeNode } from "./compiler.ts";
import { canBeEmpty, either, type FirstChars, firstChars, isKnown } from "./first-chars.ts";

type Repeat = Extract<Node, { kind: "repeat" }>;

/**
 * Java repeats in different ways, which differ in what can be undone. A group that it holds to be
 * deterministic, and anything that is no group, is matched round by round: once a round has matched
 * there is no way back into it, only to the end of an earlier round, and the groups inside it keep what
 * they last captured.
 */
export function writeRepeat(writer: CodeWriter, node: Repeat, next: FirstChars): void {
  const { body, mode } = node;
  if (node.max === 0) return;
  const isOneSweep = mode === "greedy" && node.max === UNBOUNDED;
  if (body.kind === "set" && (isOneSweep || !writer.notesEnds)) {
    writeSetRepeat(writer, node, body.set, next);
  } else if (mode === "possessive") writePossessive(writer, node);
  else if (body.kind !== "group") writeRounds(writer, node, next);
  else if (node.min === 0 && node.max === 1) writeOptional(writer, node, next);
  else if (lengthRange(body).deterministic) writeRounds(writer, node, next);
  else {
    const writeRound = (inner: FirstChars) => writeNode(writer, body, inner);
    writeLoop(writer, { ...node, writeRound, hasFinalRounds: false, keptGroup: 0 }, next);
  }
}

function writeSetRepeat(writer: CodeWriter, node: Repeat, set: CharSet, next: FirstChars): void {
  const { min, max, mode } = node;
  const number = writer.setNumber(set);
  if (min > 0) writer.add(Op.SET_TIMES, number, min);
  if (max === min) return;
  const most = max === UNBOUNDED ? UNBOUNDED : max - min;
  if (mode === "lazy" && next === "end") return;
  const neverGivesBack = isKnown(next) ? !overlaps(set, next) : next === "end";
  if (mode === "possessive" || neverGivesBack) {
    writer.add(Op.SET_POSSESSIVE, number, most);
    return;
  }
  const following = writer.setNumber(next);
  writer.add(mode === "greedy" ? Op.SET_GREEDY : Op.SET_LAZY, number, most, following);
  writer.add(mode === "greedy" ? Op.SET_GREEDY_BACK : Op.SET_LAZY_MORE, number, following);
}

function writeOptional(writer: CodeWriter, node: Repeat, next: FirstChars): void {
  const first = firstChars(node.body, next);
  if (node.mode === "greedy") {
    const fork = writer.fork(first, next);
    writeNode(writer, node.body, next);
    writer.land(fork);
    return;
  }
  const fork = writer.fork(next, first);
  const skip = writer.add(Op.JUMP, 0) + 1;
  writer.land(fork);
  writeNode(writer, node.body, next);
  writer.land(skip);
}

interface Loop extends Repeat {
  /** Writes one round, which is followed by something that begins with `next`. */
  readonly writeRound: (next: FirstChars) => void;
  /** Whether a round is final once it has matched. */
  readonly hasFinalRounds: boolean;
  /** The group to keep a capture of behind the loop, or 0. */
  readonly keptGroup: number;
}

function writeLoop(writer: CodeWriter, loop: Loop, next: FirstChars): void {
  const { min, max, mode, hasFinalRounds } = loop;
  const mayStandStill = canBeEmpty(loop.body);
  if (max === UNBOUNDED && min <= 1 && !mayStandStill && loop.keptGroup === 0) {
    writer.inLoop(false, () => writePlainLoop(writer, loop, next));
    return;
  }
  const count = writer.newSlot();
  const start = writer.newSlot();
  writer.add(Op.LOOP_START, count, start);
  const operation = mode === "lazy" ? Op.LOOP_LAZY : Op.LOOP_GREEDY;
  const head = writer.add(operation, count, start, min, max, 0, hasFinalRounds ? min : 0);
  writer.add(Op.LOOP_ROUND, count, start);
  writer.inLoop(min > 1 || max !== UNBOUNDED, () => loop.writeRound("any"));
  if (hasFinalRounds && mayStandStill && max > 1) {
    writer.add(Op.EXPECT_PROGRESS, count, start, min);
  }
  if (max === UNBOUNDED && writer.hasVisits) {
    writer.add(Op.SKIP_VISIT, count, start, min);
    writer.visit();
  }
  writer.add(Op.JUMP, head);
  writer.land(head + 5);
  if (loop.keptGroup > 0) writer.keepCapture(loop.keptGroup, count, min);
}

/** A loop without an upper bound whose body always takes something: it needs no counting. */
function writePlainLoop(writer: CodeWriter, loop: Loop, next: FirstChars): void {
  const { writeRound } = loop;
  const first = firstChars(loop.body, "any");
  const behindRound = either(first, next);
  const isLazy = loop.mode === "lazy";
  const start = writer.here;
  if (loop.min === 1) {
    writeRound(behindRound);
    writer.visit();
    if (isLazy) {
      writer.replace(writer.fork(next, first), start);
      return;
    }
    const leave = writer.fork(first, next);
    writer.add(Op.JUMP, start);
    writer.land(leave);
    return;
  }
  if (isLazy) {
    const enter = writer.fork(next, first);
    const leave = writer.add(Op.JUMP, 0) + 1;
    writer.land(enter);
    writeRound(behindRound);
    writer.visit();
    writer.add(Op.JUMP, start);
    writer.land(leave);
    return;
  }
  const leave = writer.fork(first, next);
  writeRound(behindRound);
  writer.visit();
  writer.add(Op.JUMP, start);
  writer.land(leave);
}

/** Rounds that are final one by one; only the repeated group itself is given back with its round. */
function writeRounds(writer: CodeWriter, node: Repeat, next: FirstChars): void {
  const { body, min } = node;
  const [group, inner] = body.kind === "group" ? [body.number, body.body] : [0, body];
  const writeRound = () => {
    const writeInner = () => writer.commit(inner, () => writeNode(writer, inner, "end"));
    if (group === 0) writeInner();
    else writer.capture(group, writeInner);
  };
  const givesBack = node.mode === "greedy" && node.max > min && !canBeEmpty(inner);
  const keptGroup = givesBack && writer.loopDepth > 0 ? group : 0;
  writeLoop(writer, { ...node, writeRound, hasFinalRounds: true, keptGroup }, next);
}

/** Nothing is ever given back. */
function writePossessive(writer: CodeWriter, node: Repeat): void {
  const count = writer.newSlot();
  const start = writer.newSlot();
  const height = writer.newSlot();
  writer.add(Op.LOOP_START, count, start);
  writer.add(Op.MARK_CHOICES, height);
  const loop = writer.add(Op.LOOP_GREEDY, count, start, node.min, node.max, 0, node.min);
  writer.add(Op.LOOP_ROUND, count, start);
  writer.inLoop(true, () => writer.final(() => writeNode(writer, node.body, "end")));
  writer.noteEnd();
  writer.add(Op.COMMIT, height);
  writer.add(Op.JUMP, loop);
  writer.land(loop + 5);
}
