import {
  decodeMatchGroup,
  type MatchGroup,
  type PackedMatchResult,
} from "./packed-match-result.ts";

/**
 * The matches of a finished run. A group is decoded when somebody first asks for it, and is the same
 * object from then on.
 */
export class MatchResult {
  readonly packedMatchResult: PackedMatchResult;
  readonly testString: string;
  /** By the entry of the packed result. */
  readonly #groups = new Map<number, MatchGroup>();
  /** By the index of the match. */
  readonly #matches = new Map<number, readonly MatchGroup[]>();
  #all: readonly (readonly MatchGroup[])[] | undefined;

  constructor(packedMatchResult: PackedMatchResult, testString: string) {
    this.packedMatchResult = packedMatchResult;
    this.testString = testString;
  }

  get matchCount(): number {
    return this.packedMatchResult.matchGroupOffsets.length - 1;
  }

  /** The group that an entry holds, which must belong to the match. */
  readonly getGroup = (entry: number, match: number): MatchGroup => {
    let group = this.#groups.get(entry);
    if (!group) {
      group = decodeMatchGroup(this.packedMatchResult, this.testString, entry, match);
      this.#groups.set(entry, group);
    }
    return group;
  };

  getMatch(index: number): readonly MatchGroup[] {
    const { matchGroupOffsets } = this.packedMatchResult;
    let groups = this.#matches.get(index);
    if (!groups) {
      const first = matchGroupOffsets[index]!;
      const count = matchGroupOffsets[index + 1]! - first;
      groups = Array.from({ length: count }, (_, offset) => this.getGroup(first + offset, index));
      this.#matches.set(index, groups);
    }
    return groups;
  }

  getMatchResult(): readonly (readonly MatchGroup[])[] {
    this.#all ??= Array.from({ length: this.matchCount }, (_, index) => this.getMatch(index));
    return this.#all;
  }
}
