import { type CharSet, containsChar } from "../unicode/char-set.ts";

// What a set table says of a code unit.
const OUTSIDE = 0;
const INSIDE = 1;
/** A high surrogate: only the whole code point tells. */
const PAIR = 2;

const PAGE_SIZE = 256;
const HIGH_SURROGATE = 0xd800;
const LOW_SURROGATE = 0xdc00;

/**
 * The character sets of a program in a form that answers for any UTF-16 code unit in two steps:
 * `bits[pages[set | (unit >> 8)] | (unit & 255)]`, where `set` is the number that `add` gave.
 */
export interface SetTable {
  readonly pages: Int32Array;
  readonly bits: Uint8Array;
  /** By set number / 256. */
  readonly sets: readonly CharSet[];
}

export class SetTableBuilder {
  private readonly sets: CharSet[] = [];
  private readonly numbers = new Map<string, number>();
  private readonly pages: number[] = [];
  private readonly bits: Uint8Array[] = [];
  /** Pages of equal answers, which most pages are, by their answer. */
  private readonly plainPages = new Map<number, number>();

  add(set: CharSet): number {
    const key = set.join();
    let number = this.numbers.get(key);
    if (number === undefined) {
      number = this.sets.length * PAGE_SIZE;
      this.numbers.set(key, number);
      this.sets.push(set);
      this.addPages(set);
    }
    return number;
  }

  build(): SetTable {
    const bits = new Uint8Array(this.bits.length * PAGE_SIZE);
    this.bits.forEach((page, index) => {
      bits.set(page, index * PAGE_SIZE);
    });
    return { pages: Int32Array.from(this.pages), bits, sets: this.sets };
  }

  private addPages(set: CharSet): void {
    const hasAstral = set.length % 2 === 1 || set.at(-1)! > 0x10000;
    let index = 0;
    for (let start = 0; start < 0x10000; start += PAGE_SIZE) {
      if (start >= HIGH_SURROGATE && start < LOW_SURROGATE) {
        const mayMatch = hasAstral || containsAnyOf(set, start, start + PAGE_SIZE);
        this.pages.push(this.plainPage(mayMatch ? PAIR : OUTSIDE));
        continue;
      }
      while (index < set.length && set[index]! <= start) index++;
      if ((set[index] ?? 0x10000) >= start + PAGE_SIZE) {
        this.pages.push(this.plainPage(index & 1));
        continue;
      }
      const page = new Uint8Array(PAGE_SIZE);
      let from = start;
      for (let flip = index; from < start + PAGE_SIZE; flip++) {
        const to = Math.min(set[flip] ?? 0x10000, start + PAGE_SIZE);
        if (flip & 1) page.fill(INSIDE, from - start, to - start);
        from = to;
      }
      this.pages.push(this.addPage(page));
    }
  }

  private plainPage(answer: number): number {
    let page = this.plainPages.get(answer);
    if (page === undefined) {
      page = this.addPage(new Uint8Array(PAGE_SIZE).fill(answer));
      this.plainPages.set(answer, page);
    }
    return page;
  }

  private addPage(page: Uint8Array): number {
    return (this.bits.push(page) - 1) * PAGE_SIZE;
  }
}

function containsAnyOf(set: CharSet, from: number, to: number): boolean {
  return containsChar(set, from) || set.some((flip) => flip > from && flip < to);
}
