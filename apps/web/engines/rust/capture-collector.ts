import { EngineError } from "@sievelab/worker-client";
import { EngineErrorCode } from "../engine-errors.ts";

/** How the module reports the groups of a pattern. */
export interface ReportedGroups {
  /** Of all groups and the whole match. */
  count: number;
  /** The numbers, in order, of those that take part in every match; they come without a name. */
  constant: readonly number[];
  /** The numbers of the others by the names under which they come, if they take part. */
  optional: ReadonlyMap<string, number>;
}

/** What the module gets in place of the lists that it fills. */
const MATCHES = 1;
const GROUPS = 2;

/**
 * Writes the groups of all matches into a table while the module believes that it builds lists and
 * records of them, which would take ten times as long as the search itself.
 *
 * For each group the module makes a number of its start and one of its end and adds a record to the
 * match's list of groups. If the group has a name, it makes all that once more and puts it under the
 * name. Positions count bytes.
 */
export class CaptureCollector {
  readonly #groups: ReportedGroups;
  readonly #readText: (address: number, length: number) => string;
  /** The optional groups by the address at which the module keeps their name. */
  readonly #optional = new Map<number, number | undefined>();
  #table = new Int32Array(1024);
  #length = 0;
  /** Where the present match begins in the table. */
  #match = 0;
  #isTableFull = false;
  #areMatchesListed: boolean;

  /** Start and end of the present match's groups without a name, in order. */
  readonly #unnamed: Int32Array;
  #unnamedLength = 0;

  #start = 0;
  #end = 0;
  #textLength = 0;

  /** Without `isGlobal` the module reports a single match, and no list of matches. */
  constructor(
    groups: ReportedGroups,
    isGlobal: boolean,
    readText: (address: number, length: number) => string,
  ) {
    this.#groups = groups;
    this.#readText = readText;
    this.#areMatchesListed = !isGlobal;
    this.#unnamed = new Int32Array(2 * groups.count);
  }

  addNumber(value: number): void {
    this.#start = this.#end;
    this.#end = value;
  }

  /** Answers what stands for the text from now on. */
  addText(address: number, length: number): number {
    this.#textLength = length;
    return address;
  }

  addList(): number {
    if (!this.#areMatchesListed) {
      this.#areMatchesListed = true;
      return MATCHES;
    }
    this.#finishMatch();
    this.#match = this.#length;
    this.#length += 2 * this.#groups.count;
    if (this.#length > this.#table.length) this.#growTable();
    // For a few places, `fill` takes longer.
    for (let place = this.#match; place < this.#length; place++) this.#table[place] = -1;
    return GROUPS;
  }

  addToList(list: number): void {
    if (list !== GROUPS) return;
    this.#unnamed[this.#unnamedLength++] = this.#start;
    this.#unnamed[this.#unnamedLength++] = this.#end;
  }

  /** Called for the names of groups, and for names that the record of each match has. */
  addNamed(name: number): void {
    if (!this.#optional.has(name)) {
      this.#optional.set(name, this.#groups.optional.get(this.#readText(name, this.#textLength)));
    }
    const group = this.#optional.get(name);
    if (group === undefined) return;
    this.#unnamedLength -= 2;
    this.#setGroup(group, this.#start, this.#end);
  }

  /** Start and end of every group of every match, -1 for a group that took no part. */
  finish(): Int32Array<ArrayBuffer> {
    this.#finishMatch();
    if (this.#isTableFull) throw new EngineError(EngineErrorCode.MATCH_RESULT_MEMORY_ERROR);
    return this.#table.slice(0, this.#length);
  }

  #finishMatch(): void {
    if (this.#length === 0) return;
    const { constant } = this.#groups;
    if (this.#unnamedLength !== 2 * constant.length) {
      throw new Error("The engine reports other groups than the pattern has");
    }
    for (let index = 0; index < constant.length; index++) {
      this.#setGroup(constant[index]!, this.#unnamed[2 * index]!, this.#unnamed[2 * index + 1]!);
    }
    this.#unnamedLength = 0;
  }

  #setGroup(group: number, start: number, end: number): void {
    this.#table[this.#match + 2 * group] = start;
    this.#table[this.#match + 2 * group + 1] = end;
  }

  #growTable(): void {
    try {
      const larger = new Int32Array(2 * this.#table.length + this.#length);
      larger.set(this.#table);
      this.#table = larger;
    } catch {
      // The module cannot be stopped on its way, so the rest goes to the first match's place.
      this.#isTableFull = true;
      this.#match = 0;
      this.#length = 2 * this.#groups.count;
    }
  }
}
