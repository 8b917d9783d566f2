import { EngineError } from "@sievelab/worker-client";
import { createOneEntryCache } from "../shared/one-entry-cache.ts";
import { copyUtf8ToEngine, readTerminatedUtf8 } from "../shared/utf8-texts.ts";
import type { Re2Module } from "./re2-module.ts";

/** A compiled pattern; its handle lives as long as the entry stays in the cache. */
export interface CompiledPattern {
  regex: number;
  /** Indexed by group number, with 0 for the whole match. */
  groupNames: (string | null)[];
}

export type Re2Engine = ReturnType<typeof createRe2Engine>;

/** One RE2 module with the latest pattern and text that were handed to it. */
export function createRe2Engine(module: Re2Module) {
  /** The module's text about its last failure. */
  function readLastError(fallback: string): string {
    return readTerminatedUtf8(module, module.RE2_GetLastError()) || fallback;
  }

  function readGroupNames(regex: number): (string | null)[] {
    const names: (string | null)[] = [null];
    const groupCount = module.RE2_GetCaptureGroupCount(regex);
    for (let group = 1; group <= groupCount; group++) {
      const name = module.RE2_GetNamedGroupName(regex, group);
      names.push(name === 0 ? null : readTerminatedUtf8(module, name));
    }
    return names;
  }

  return {
    module,
    readLastError,
    compilePattern: createOneEntryCache(
      (regex: string, flags: string): CompiledPattern => {
        const pattern = copyUtf8ToEngine(module, prefixFlags(regex, flags));
        const handle = module.RE2_CreateRegex(pattern.pointer, pattern.length);
        module.free(pattern.pointer);
        if (handle === 0) throw new EngineError(readLastError("Unknown compilation error"));
        return { regex: handle, groupNames: readGroupNames(handle) };
      },
      ({ regex }) => module.RE2_DeleteRegex(regex),
    ),
    createSubject: createOneEntryCache(
      (text: string) => {
        // The module reads the text where it is.
        const { pointer, length } = copyUtf8ToEngine(module, text);
        const handle = module.RE2_CreateSubject(pointer, length);
        if (handle === 0) {
          module.free(pointer);
          throw new EngineError(readLastError("Unknown subject error"));
        }
        return { pointer, handle };
      },
      ({ pointer, handle }) => {
        module.RE2_DeleteSubject(handle);
        module.free(pointer);
      },
    ),
  };
}

/** RE2 takes flags only within a pattern; g is not one of them. */
function prefixFlags(regex: string, flags: string): string {
  const letters = flags.replace("g", "");
  return letters === "" ? regex : `(?${letters})${regex}`;
}
