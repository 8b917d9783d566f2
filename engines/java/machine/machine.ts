import type { Program } from "../program/operations.ts";
import { textUnits } from "../unicode/text.ts";
import type { Searched } from "./search-start.ts";

/** Beyond this many numbers on the stack the machine gives up, as Java would long before. */
const STACK_LIMIT = 1 << 26;

/** Room for so many numbers is kept for the next search. */
const MOST_KEPT_OFFSETS = 2 ** 23;
let keptOffsets = new Int32Array(1024);

/** The state of a search through one text. */
export interface Machine extends Searched {
  readonly program: Program;
  /** The places of the groups, start and end, then what the program keeps for itself. */
  readonly slots: Int32Array;
  stack: Int32Array;
  /** The groups of all matches so far; the array may be longer. */
  offsets: Int32Array<ArrayBuffer>;
  offsetCount: number;
  /** Where the last match ended. */
  lastMatchEnd: number;
  /** Where a match, or a part of one that is final by itself, last ended; only `\b{g}` asks for it. */
  reached: number;
  /** For each VISIT instruction, by position: in which period it last ran there. */
  readonly visits: (Int32Array | undefined)[];
  visitPeriod: number;
}

export function createMachine(program: Program, string: string): Machine {
  return {
    program,
    string,
    text: textUnits(string),
    slots: new Int32Array(program.slotCount).fill(-1),
    stack: new Int32Array(1024),
    offsets: keptOffsets,
    offsetCount: 0,
    lastMatchEnd: 0,
    reached: 0,
    visits: [],
    visitPeriod: 0,
  };
}

/** Adds the groups in the slots to the result and clears them for the next match. */
export function storeMatch(machine: Machine): void {
  const { slots, program } = machine;
  const width = program.groupCount * 2;
  if (machine.offsetCount + width > machine.offsets.length) {
    const larger = new Int32Array(machine.offsets.length * 2 + width);
    larger.set(machine.offsets);
    machine.offsets = larger;
  }
  const { offsets, offsetCount } = machine;
  for (let slot = 0; slot < width; slot++) offsets[offsetCount + slot] = slots[slot]!;
  for (let slot = 0; slot < program.clearSlotCount; slot++) slots[slot] = -1;
  machine.offsetCount = offsetCount + width;
}

/** The groups of all matches, when the search is over. */
export function takeOffsets({ offsets, offsetCount }: Machine): Int32Array<ArrayBuffer> {
  if (offsets.length <= MOST_KEPT_OFFSETS) keptOffsets = offsets;
  return offsets.slice(0, offsetCount);
}

/** Makes room on the stack and returns it. */
export function growStack(machine: Machine): Int32Array {
  if (machine.stack.length >= STACK_LIMIT) throw new RangeError("Out of stack space");
  const larger = new Int32Array(machine.stack.length * 2);
  larger.set(machine.stack);
  machine.stack = larger;
  return larger;
}
