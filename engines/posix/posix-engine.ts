import type { RegexFlavor } from "@sievelab/regex-parser";
import { EngineError, type EngineErrorValue } from "@sievelab/worker-client";
import { EngineErrorCode } from "../engine-error-codes.ts";
import { createOneEntryCache } from "../shared/one-entry-cache.ts";
import { copyUtf8ToEngine, readTerminatedUtf8 } from "../shared/utf8-texts.ts";
import { parsePosixFlags } from "./posix-flags.ts";
import type { PosixModule } from "./posix-module.ts";

const TOO_COMPLEX = -2;

export type PosixEngine = ReturnType<typeof createPosixEngine>;

/** One module of the POSIX engine with the latest pattern and text that were handed to it. */
export function createPosixEngine(module: PosixModule) {
  /** The module's text about its last failure. */
  function readLastError(fallback: string): string {
    return readTerminatedUtf8(module, module.ERegex_GetLastError()) || fallback;
  }

  return {
    module,
    /** Answers the pattern's handle, which lives as long as the entry stays in the cache. */
    compilePattern: createOneEntryCache(
      (regex: string, flags: string, flavor: RegexFlavor) => {
        const bits = parsePosixFlags(flavor, flags);
        const pattern = copyUtf8ToEngine(module, regex);
        const handle = module.ERegex_CreateRegex(pattern.pointer, pattern.length, bits);
        module.free(pattern.pointer);
        if (handle === 0) {
          throw new EngineError(readLastError("Unknown POSIX regex compilation error"));
        }
        return handle;
      },
      (handle) => module.ERegex_DeleteRegex(handle),
    ),
    createSubject: createOneEntryCache(
      (text: string) => {
        const copy = copyUtf8ToEngine(module, text);
        const handle = module.ERegex_CreateSubject(copy.pointer, copy.length);
        module.free(copy.pointer);
        if (handle === 0) throw new EngineError(readLastError("Unknown POSIX subject error"));
        return handle;
      },
      (handle) => module.ERegex_DeleteSubject(handle),
    ),
    /** What to report for a negative answer of the match and replace calls. */
    describeFailure(result: number, fallback: string): EngineErrorValue {
      if (result === EngineErrorCode.MATCH_RESULT_MEMORY_ERROR) return result;
      if (result === TOO_COMPLEX) return EngineErrorCode.POSIX_ERROR_COMPLEXITY;
      return readLastError(fallback);
    },
  };
}
