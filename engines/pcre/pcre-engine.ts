import { EngineError } from "@sievelab/worker-client";
import { allocate, copyUtf16ToEngine, readWord } from "../shared/engine-memory.ts";
import { readNameTable } from "../shared/name-table.ts";
import { createOneEntryCache } from "../shared/one-entry-cache.ts";
import { readTerminatedUtf8 } from "../shared/utf8-texts.ts";
import { parsePcreFlags } from "./pcre-flags.ts";
import type { PcreModule } from "./pcre-module.ts";

/** A compiled pattern; its handle lives as long as the entry stays in the cache. */
export interface CompiledPattern {
  regex: number;
  globalMatch: boolean;
  /** Indexed by group number, with 0 for the whole match; absent when no group has a name. */
  groupNames?: (string | null)[];
}

export type PcreEngine = ReturnType<typeof createPcreEngine>;

const PCRE_INFO_CAPTURECOUNT = 2;
const PCRE_INFO_NAMEENTRYSIZE = 7;
const PCRE_INFO_NAMECOUNT = 8;
const PCRE_INFO_NAMETABLE = 9;

/** One PCRE module with the latest pattern and text that were handed to it. */
export function createPcreEngine(module: PcreModule) {
  /** Answers the handle of the code, or throws the library's message with the place in the pattern. */
  function compile(regex: string, options: number): number {
    const pattern = copyUtf16ToEngine(module, regex);
    const errorText = allocate(module, 8);
    const errorOffset = errorText + 4;
    const code = module.pcre16_compile(pattern, options, errorText, errorOffset, 0);
    const message =
      code === 0 &&
      `${readTerminatedUtf8(module, readWord(module, errorText))} - offset: ${readWord(module, errorOffset)}`;
    module.free(errorText);
    module.free(pattern);
    if (message) throw new EngineError(message);
    return code;
  }

  function readGroupNames(code: number): (string | null)[] | undefined {
    const cell = allocate(module, 4);
    const info = (what: number) => {
      module.pcre16_fullinfo(code, 0, what, cell);
      return readWord(module, cell);
    };
    const entryCount = info(PCRE_INFO_NAMECOUNT);
    const address = info(PCRE_INFO_NAMETABLE);
    const entryLength = info(PCRE_INFO_NAMEENTRYSIZE);
    const captureCount = info(PCRE_INFO_CAPTURECOUNT);
    module.free(cell);
    return entryCount === 0
      ? undefined
      : readNameTable(module, { address, entryCount, entryLength, captureCount });
  }

  return {
    module,
    compilePattern: createOneEntryCache(
      (regex: string, flags: string): CompiledPattern => {
        const code = compile(regex, parsePcreFlags(flags));
        return {
          regex: code,
          globalMatch: flags.includes("g"),
          groupNames: readGroupNames(code),
        };
      },
      ({ regex }) => module.free(regex),
    ),
    createSubject: createOneEntryCache(
      (text: string) => copyUtf16ToEngine(module, text),
      (pointer) => module.free(pointer),
    ),
  };
}
