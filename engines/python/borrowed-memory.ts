import { allocate, type CompiledModule, readWord, writeWord } from "../shared/engine-memory.ts";
import { copyUtf8ToEngine } from "../shared/utf8-texts.ts";

/** Engine memory for the length of one call. */
export interface BorrowedMemory {
  /** Copies a text in; answers its address and its length in bytes, as calls take them. */
  addText(text: string): [address: number, length: number];
  /** A word of 0. */
  addCell(): number;
  /** A word in which a call may leave the address of a block; the block is given back too. */
  addBlockCell(): number;
}

/** Lends memory to `work` and takes all of it back, however that ends. */
export function withBorrowedMemory<Result>(
  module: CompiledModule,
  work: (memory: BorrowedMemory) => Result,
): Result {
  const blocks: number[] = [];
  const blockCells: number[] = [];
  const addCell = () => {
    const cell = allocate(module, 4);
    blocks.push(cell);
    writeWord(module, cell, 0);
    return cell;
  };
  try {
    return work({
      addText(text) {
        const { pointer, length } = copyUtf8ToEngine(module, text);
        blocks.push(pointer);
        return [pointer, length];
      },
      addCell,
      addBlockCell() {
        const cell = addCell();
        blockCells.push(cell);
        return cell;
      },
    });
  } finally {
    for (const cell of blockCells) module.free(readWord(module, cell));
    for (const block of blocks) module.free(block);
  }
}
