import type { Node } from "../pattern/node.ts";
import type { ParsedPattern } from "../pattern/pattern-parser.ts";
import { ANY_SET, Operation as Op, type Program } from "../source/operations.ts";
import { overlaps } from "../unicode/char-set.ts";
import { type FirstChars, isKnown } from "./first-chars.ts";
import { SetTableBuilder } from "./set-table.ts";

/** Operations that leave a choice behind. */
const CHOOSING: ReadonlySet<number> = new Set([
  Op.SET_GREEDY,
  Op.SET_LAZY,
  Op.FORK,
  Op.FORK_BY_SET,
  Op.LOOP_GREEDY,
  Op.LOOP_LAZY,
  Op.LINE_BREAK,
  Op.COMPOSED_SET,
]);

/** The program that is being written. */
export class CodeWriter {
  readonly groupCount: number;
  /** Whether it matters where parts of the match that are final by themselves end. */
  readonly notesEnds: boolean;
  /** Grows with every instruction whose choices outlive it. */
  choices = 0;
  /** How many loops surround what is written. */
  loopDepth = 0;
  /** How many of them count their rounds. */
  private countingDepth = 0;
  /** The slot for VISIT in the part that is written, or -1 when visits tell nothing. */
  private visitSlot = -1;
  private visitCount = 0;
  private readonly code: number[] = [Op.GIVE_UP];
  private readonly table = new SetTableBuilder();
  private slotCount: number;
  /** The groups that the part that is written keeps a capture of. */
  private keptGroups: number[] = [];
  private keepsCaptures = false;

  constructor(pattern: ParsedPattern) {
    this.groupCount = pattern.groupCount + 1;
    this.slotCount = this.groupCount * 4;
    this.notesEnds = pattern.hasClusterBoundary;
    if (!pattern.hasBackReference && !pattern.hasClusterBoundary) {
      this.visitSlot = this.newSlot();
    }
  }

  finish(start: Program["start"], skipsPairs: boolean): Program {
    this.restoreCaptures();
    this.add(Op.MATCH);
    return {
      start,
      code: Int32Array.from(this.code),
      table: this.table.build(),
      slotCount: this.slotCount,
      clearSlotCount: this.groupCount * (this.keepsCaptures ? 4 : 2),
      visitSlot: this.visitSlot,
      visitCount: this.visitCount,
      groupCount: this.groupCount,
      skipsPairs,
    };
  }

  get here(): number {
    return this.code.length;
  }

  newSlot(): number {
    return this.slotCount++;
  }

  setNumber(chars: FirstChars): number {
    return isKnown(chars) ? this.table.add(chars) : ANY_SET;
  }

  /** Writes an instruction and returns its place. */
  add(operation: number, ...operands: number[]): number {
    if (CHOOSING.has(operation)) this.choices++;
    const place = this.here;
    this.code.push(operation);
    for (const operand of operands) this.code.push(operand);
    return place;
  }

  /** Makes an operand lead to the next instruction. */
  land(operand: number): void {
    this.code[operand] = this.here;
  }

  replace(place: number, value: number): void {
    this.code[place] = value;
  }

  /**
   * Goes on behind or at a target, whose operand it returns. The arguments say what either way begins
   * with; when that tells the ways apart, no choice is left behind.
   */
  fork(behind: FirstChars, atTarget: FirstChars): number {
    if (!isKnown(behind) && !isKnown(atTarget)) return this.add(Op.FORK, 0) + 1;
    if (isKnown(behind) && isKnown(atTarget) && !overlaps(behind, atTarget)) {
      return this.add(Op.BRANCH_BY_SET, this.table.add(behind), 0) + 2;
    }
    return this.add(Op.FORK_BY_SET, this.setNumber(behind), 0, this.setNumber(atTarget)) + 2;
  }

  /** Writes something that is final once it has matched. */
  commit(body: Node, write: () => void): void {
    if (leavesNothing(body)) {
      write();
      this.noteEnd();
      return;
    }
    const height = this.newSlot();
    this.add(Op.MARK_CHOICES, height);
    this.final(write);
    this.noteEnd();
    this.add(Op.COMMIT, height);
  }

  /** Writes a part that has its own end, whose choices are gone when the match goes on behind it. */
  final(write: () => void): void {
    const { choices, visitSlot, countingDepth, loopDepth, keptGroups } = this;
    this.loopDepth = 0;
    this.keptGroups = [];
    if (visitSlot >= 0) {
      this.visitSlot = this.newSlot();
      this.countingDepth = 0;
      this.add(Op.FORGET_VISITS, this.visitSlot);
    }
    write();
    this.restoreCaptures();
    this.choices = choices;
    this.visitSlot = visitSlot;
    this.countingDepth = countingDepth;
    this.loopDepth = loopDepth;
    this.keptGroups = keptGroups;
  }

  /**
   * Writes what stands behind the greedy rounds of a group inside another loop. When the whole part has
   * matched, Java sets such a group once more, and the rounds that came first have the last word: over
   * "aab" and "ab", `(?:(a)+b)+` ends with the second a.
   */
  keepCapture(group: number, count: number, min: number): void {
    this.keepsCaptures = true;
    this.keptGroups.push(group);
    this.add(Op.KEEP_CAPTURE, group * 2, this.keptSlot(group), count, min);
  }

  private restoreCaptures(): void {
    for (const group of this.keptGroups) {
      this.add(Op.RESTORE_CAPTURE, group * 2, this.keptSlot(group));
    }
  }

  private keptSlot(group: number): number {
    return (this.groupCount + group) * 2;
  }

  /**
   * Marks the end of a round of a loop without an upper bound. What follows fails at the second visit if
   * it did at the first, which keeps nested loops from taking exponential time. That does not hold when
   * it depends on groups or on how many rounds of an outer loop there were.
   */
  visit(): void {
    if (this.hasVisits) this.add(Op.VISIT, this.visitSlot, this.visitCount++);
  }

  get hasVisits(): boolean {
    return this.visitSlot >= 0 && this.countingDepth === 0;
  }

  noteEnd(): void {
    if (this.notesEnds) this.add(Op.NOTE_END);
  }

  /** Writes the body of a loop; `isCounting` tells whether it matters how many rounds there were. */
  inLoop(isCounting: boolean, write: () => void): void {
    this.loopDepth++;
    if (isCounting) this.countingDepth++;
    write();
    if (isCounting) this.countingDepth--;
    this.loopDepth--;
  }

  /** Writes something between instructions that remember its start and store a group. */
  capture(group: number, write: () => void): void {
    const start = this.newSlot();
    const before = this.choices;
    const mark = this.add(Op.MARK_POSITION, start);
    write();
    // A choice inside, taken after a later round has begun, needs the start of its own round.
    if (this.loopDepth > 0 && this.choices > before) this.replace(mark, Op.SAVE_POSITION);
    this.add(Op.CAPTURE, group * 2, start);
  }
}

/** Whether matching the node puts nothing on the stack. */
export function leavesNothing(node: Node): boolean {
  switch (node.kind) {
    case "set":
    case "assertion":
    case "cluster":
      return true;
    case "sequence":
      return node.items.every(leavesNothing);
    case "group":
      return node.number === 0 && leavesNothing(node.body);
    case "repeat":
      return node.body.kind === "set" && (node.min === node.max || node.mode === "possessive");
    default:
      return false;
  }
}
