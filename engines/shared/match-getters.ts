import type { PackedMatchResult } from "../packed-match-result.ts";
import type { CompiledModule } from "./engine-memory.ts";

type Table = "Offsets" | "Utf16Offsets" | "GroupOffsets" | "GroupNums" | "MarkPointers";

/**
 * The getters through which every compiled module shows the result tables of its last match-all call:
 * the address of each table, and (`…Length`) the number of its 32-bit elements.
 */
export type MatchGetters = CompiledModule &
  Record<`SVLB_GetMatch${Table}${"" | "Length"}`, () => number>;

/** Copies a table out, since the module's next match-all call writes over it. */
function copyTable(module: MatchGetters, table: Table): ArrayBuffer {
  const start = module[`SVLB_GetMatch${table}`]() >>> 0;
  const length = module[`SVLB_GetMatch${table}Length`]();
  return module.memory.buffer.slice(start, start + 4 * length);
}

/** The matches that the module's last match-all call found. */
export function readMatchTables(
  module: MatchGetters,
): Pick<PackedMatchResult, "offsets" | "utf16Offsets" | "matchGroupOffsets" | "groupNums"> {
  const utf16Offsets = new Int32Array(copyTable(module, "Utf16Offsets"));
  return {
    offsets: new Int32Array(copyTable(module, "Offsets")),
    // Filled only by engines that count in another unit.
    ...(utf16Offsets.length > 0 && { utf16Offsets }),
    matchGroupOffsets: new Uint32Array(copyTable(module, "GroupOffsets")),
    groupNums: new Uint32Array(copyTable(module, "GroupNums")),
  };
}

/** For each match the address of its mark's name (zero-terminated UTF-16), or 0; PCRE2 only. */
export function readMarkPointers(module: MatchGetters): Uint32Array {
  return new Uint32Array(copyTable(module, "MarkPointers"));
}
