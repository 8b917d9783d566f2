import type { Program } from "../program/operations.ts";
import { createMachine, findFrom, type Machine } from "./machine.ts";

/** Finds matches one after the other, as `Matcher.find` does. */
export class Finder {
  readonly groupCount: number;
  private readonly machine: Machine;
  /** Where the next search begins. */
  private next = 0;

  constructor(program: Program, text: string) {
    this.machine = createMachine(program, text);
    this.groupCount = program.groupCount;
  }

  /**
   * The start and end of each group of the next match, or undefined behind the last one. The array is
   * used again by the next call, and more may follow the groups in it.
   */
  find(): Int32Array | undefined {
    const { machine } = this;
    const { slots, text, program } = machine;
    for (let slot = 0; slot < program.clearSlotCount; slot++) slots[slot] = -1;
    if (this.next > text.length || !findFrom(machine, this.next)) {
      this.next = text.length + 1;
      return undefined;
    }
    const end = slots[1]!;
    machine.lastMatchEnd = end;
    machine.reached = end;
    this.next = end === slots[0] ? end + 1 : end;
    return slots;
  }
}
