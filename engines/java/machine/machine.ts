/*
 * Runs compiled programs in a WebAssembly module and copies the matches out of its memory.
 * `findMatches` takes the kept machine or makes one, and the machine copies in a program or text
 * only when it differs from the last. While it runs, the module calls back for what needs the
 * Unicode tables: boundaries, clusters, composed characters and back references. These callbacks
 * read the text straight from the module's memory, so program and text must be in place before the
 * run starts.
 */
import { compileModule } from "../../shared/built-files.ts";
import { allocate, type CompiledModule, copyUtf16ToEngine } from "../../shared/engine-memory.ts";
import { startModule } from "../../shared/start-module.ts";
import { ASSERTIONS, FOLDINGS, type Program } from "../source/operations.ts";
import { clusterEnd, composedEnds, isClusterBoundary } from "../unicode/grapheme-clusters.ts";
import { isUnicodeWordBoundary, isWordBoundary } from "../unicode/words.ts";
import { referenceEnd } from "./reference-end.ts";

interface MachineModule extends CompiledModule {
  findMatches(program: number, text: number, length: number, isGlobal: boolean): number;
  getOffsets(): number;
}

/**
 * Compiled once, when this module loads; each `createMachine` starts an instance of its own from
 * it.
 */
const module = await compileModule(new URL("../../built/java.wasm", import.meta.url));

/** Memory grows but never shrinks: a machine that a search leaves with more than this is given up. */
const MOST_KEPT_BYTES = 2 ** 28;

let kept: ReturnType<typeof createMachine> | undefined;

/**
 * Finds the first match or all of them, one after the other as `Matcher.find` does, and gives the start
 * and end of each group of each match, -1 and -1 for a group that took no part.
 */
export function findMatches(
  program: Program,
  text: string,
  isGlobal: boolean,
): Int32Array<ArrayBuffer> {
  const machine = kept ?? createMachine();
  // An error leaves it in no known state.
  kept = undefined;
  const offsets = machine.findMatches(program, text, isGlobal);
  if (machine.memory.buffer.byteLength <= MOST_KEPT_BYTES) kept = machine;
  return offsets;
}

/** A machine with the latest program and text in its memory. */
function createMachine() {
  let program: Program | undefined;
  let programAddress = 0;
  let text = "";
  let textAddress = 0;
  // A new view for each call, because growing the memory detaches the buffer that an older view
  // would still hold.
  const units = () => new Uint16Array(machine.memory.buffer, textAddress, text.length);

  const machine = startModule<MachineModule>(module, {
    java: {
      // The number is an index into `ASSERTIONS`, so the order of that list is part of the
      // agreement with the module. Whatever is not one of the four word boundaries is answered as
      // a cluster boundary.
      isBoundary(assertion: number, position: number, reached: number): boolean {
        switch (ASSERTIONS[assertion]) {
          case "wordBoundary":
            return isWordBoundary(units(), position);
          case "noWordBoundary":
            return !isWordBoundary(units(), position);
          case "unicodeWordBoundary":
            return isUnicodeWordBoundary(units(), position);
          case "noUnicodeWordBoundary":
            return !isUnicodeWordBoundary(units(), position);
          default:
            return isClusterBoundary(units(), position, reached);
        }
      },
      referenceEnd: (start: number, end: number, position: number, folding: number) =>
        referenceEnd(units(), start, end, position, FOLDINGS[folding]!),
      clusterEnd: (position: number) => clusterEnd(units(), position),
      // The upper bits of `set` are the set's number: 512 means `sets[2]`. An index past the last
      // possible end gives -1.
      composedEnd: (position: number, set: number, index: number) =>
        composedEnds(units(), position, program!.table.sets[set >> 8]!)[index] ?? -1,
      giveUp() {
        // The exception leaves the module at once. `withStackErrors` knows this wording, so it has
        // to stay in step with the list there.
        throw new RangeError("Out of stack space");
      },
    },
  });

  return {
    memory: machine.memory,
    findMatches(newProgram: Program, newText: string, isGlobal: boolean): Int32Array<ArrayBuffer> {
      // Compared by identity: a cached compiled pattern brings the same object again and is not
      // copied anew.
      if (program !== newProgram) {
        machine.free(programAddress);
        programAddress = copyProgram(machine, newProgram);
        program = newProgram;
      }
      // The text starts out as "", so without the test of the address a first run over an empty
      // text would have nothing copied.
      if (text !== newText || textAddress === 0) {
        machine.free(textAddress);
        textAddress = copyUtf16ToEngine(machine, newText);
        text = newText;
      }
      const count = machine.findMatches(programAddress, textAddress, text.length, isGlobal);
      // The address arrives as a signed number; the shift makes one from 2 ** 31 on positive
      // again.
      const start = machine.getOffsets() >>> 0;
      // `count` is a count of numbers, not of matches. `slice` copies them, so the result outlives
      // the next run.
      return new Int32Array(machine.memory.buffer.slice(start, start + 4 * count));
    },
  };
}

/** As `machine.c` reads it: the numbers, the places of the lists, and the lists. */
function copyProgram(machine: MachineModule, program: Program): number {
  const { code, table } = program;
  // Running totals that tell where each set stops in the flattened list: sets of 2 and 3 numbers
  // give 2 and 5.
  const setEnds: number[] = [];
  for (const set of table.sets) setEnds.push((setEnds.at(-1) ?? 0) + set.length);
  const lists = [code, table.pages, setEnds, table.sets.flat()];
  const head = [
    program.slotCount,
    program.clearSlotCount,
    program.groupCount,
    program.visitSlot,
    program.visitCount,
    ...program.start,
    Number(program.skipsPairs),
  ];
  // The first word behind the head, the address of each list and the address of the bits: a head
  // of 8 numbers and 4 lists put it at 13.
  let end = head.length + lists.length + 1;
  const length = lists.reduce((sum, list) => sum + list.length, end);
  const address = allocate(machine, 4 * length + table.bits.length);
  // Made only after `allocate`, which may have grown the memory and so replaced its buffer.
  const words = new Int32Array(machine.memory.buffer, address, length);
  for (const list of lists) {
    head.push(address + 4 * end);
    words.set(list, end);
    end += list.length;
  }
  words.set([...head, address + 4 * end]);
  // The bits are single bytes and come last, so the words before them stay aligned.
  new Uint8Array(machine.memory.buffer).set(table.bits, address + 4 * end);
  return address;
}
