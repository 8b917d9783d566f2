import { packMatches } from "./pack-matches.ts";
import type { PythonRuntime } from "./runtime.ts";

/**
 * Python's `re` as calls over one memory, like those of a compiled module. Texts come and go as
 * UTF-8: an address and a length in bytes. A call leaves the address of its result in a cell of the
 * caller's, who frees the result.
 */
export interface PythonModule {
  readonly memory: WebAssembly.Memory;
  malloc(bytes: number): number;
  free(address: number): void;
  /** Answers a handle, 0 for a pattern that Python refuses, or a failure. */
  svlb_regex_compile(pattern: number, length: number, flags: number, flagsLength: number): number;
  /** The number of groups beside the whole match, or a failure. */
  svlb_regex_group_count(handle: number): number;
  /**
   * Leaves the number of names, which the whole match counts for too, the length of each (all bits
   * set where a group has none), and the names. Answers the result's length or a failure.
   */
  svlb_regex_group_names_buf(handle: number, resultCell: number): number;
  /** Leaves what `packMatches` writes. Answers the result's length or a failure. */
  svlb_regex_match_buf(
    handle: number,
    subject: number,
    subjectLength: number,
    isGlobal: number,
    resultCell: number,
  ): number;
  /** Leaves the new text and the number of replacements. Answers the text's length or a failure. */
  svlb_regex_replace_buf(
    handle: number,
    subject: number,
    subjectLength: number,
    replacement: number,
    replacementLength: number,
    isGlobal: number,
    resultCell: number,
    countCell: number,
  ): number;
  svlb_regex_free(handle: number): void;
}

/** Answers of a call that failed; others below 0 do not come. */
export const PythonFailure = {
  /** Any exception that the next two do not stand for. */
  EXCEPTION: -1,
  OUT_OF_MEMORY: -2147483647,
  TOO_LARGE: -2147483646,
} as const;

/** Makes the calls for a runtime in which `helpers.py` has run. */
export function createRegexCalls(runtime: PythonRuntime): PythonModule {
  function withName(name: string, use: (address: number) => number): number {
    const address = runtime.stringToNewUTF8(name);
    const result = use(address);
    runtime._free(address);
    return result;
  }
  const main = runtime._PyModule_GetDict(withName("__main__", runtime._PyImport_AddModule));
  const find = (name: string) =>
    withName(name, (address) => runtime._PyDict_GetItemString(main, address));
  const compilePattern = find("compile_pattern");
  const countGroups = find("count_groups");
  const packGroupNames = find("pack_group_names");
  const findMatches = find("find_matches");
  const replace = find("replace");
  const args = runtime._malloc(4 * 4);

  /** Calls a function with objects whose references it lets go of. */
  function call(callable: number, ...objects: number[]): number {
    // An argument that could not be made has left its exception.
    const isComplete = !objects.includes(0);
    runtime.HEAPU32.set(objects, args >>> 2);
    const result = isComplete ? runtime._PyObject_Vectorcall(callable, args, objects.length, 0) : 0;
    for (const object of objects) if (object !== 0) runtime._Py_DecRef(object);
    return result;
  }

  const toText = (address: number, length: number) =>
    runtime._PyUnicode_DecodeUTF8(address, length, 0);

  function retain(object: number): number {
    runtime._Py_IncRef(object);
    return object;
  }

  /** What the exception stands for that a call has left. */
  function takeFailure(): number {
    const isOne = (...places: number[]) =>
      places.some((place) => runtime._PyErr_ExceptionMatches(runtime.HEAPU32[place >>> 2]!) !== 0);
    let failure: number = PythonFailure.EXCEPTION;
    if (isOne(runtime._PyExc_MemoryError)) failure = PythonFailure.OUT_OF_MEMORY;
    if (isOne(runtime._PyExc_OverflowError, runtime._PyExc_RecursionError)) {
      failure = PythonFailure.TOO_LARGE;
    }
    runtime._PyErr_Clear();
    return failure;
  }

  /** Gives the bytes of a Python object, from `start` on, a block of their own. */
  function leaveBytes(object: number, start: number, resultCell: number): number {
    const length = runtime._PyBytes_Size(object) - start;
    const block = runtime._malloc(length);
    if (block !== 0) {
      const source = runtime._PyBytes_AsString(object) + start;
      runtime.HEAPU8.copyWithin(block, source, source + length);
      runtime.HEAPU32[resultCell >>> 2] = block;
    }
    runtime._Py_DecRef(object);
    return block === 0 ? PythonFailure.OUT_OF_MEMORY : length;
  }

  function getGroupCount(handle: number): number {
    const count = call(countGroups, retain(handle));
    if (count === 0) return takeFailure();
    const value = runtime._PyLong_AsLong(count);
    runtime._Py_DecRef(count);
    return value;
  }

  return {
    memory: runtime.memory,
    malloc: (bytes) => runtime._malloc(bytes),
    free: (address) => runtime._free(address),

    svlb_regex_compile(pattern, length, flags, flagsLength) {
      const handle = call(compilePattern, toText(pattern, length), toText(flags, flagsLength));
      if (handle !== 0) return handle;
      const failure = takeFailure();
      return failure === PythonFailure.EXCEPTION ? 0 : failure;
    },

    svlb_regex_group_count: getGroupCount,

    svlb_regex_group_names_buf(handle, resultCell) {
      const names = call(packGroupNames, retain(handle));
      return names === 0 ? takeFailure() : leaveBytes(names, 0, resultCell);
    },

    svlb_regex_match_buf(handle, subject, subjectLength, isGlobal, resultCell) {
      const matches = call(findMatches, retain(handle), toText(subject, subjectLength));
      if (matches === 0) return takeFailure();
      const packed = packMatches(runtime, matches, {
        groupCount: getGroupCount(handle) + 1,
        isGlobal: isGlobal !== 0,
        subject: runtime.HEAPU8.subarray(subject, subject + subjectLength),
      });
      runtime._Py_DecRef(matches);
      if (!packed) return PythonFailure.OUT_OF_MEMORY;
      if (runtime._PyErr_Occurred() !== 0) {
        runtime._free(packed.block);
        return takeFailure();
      }
      runtime.HEAPU32[resultCell >>> 2] = packed.block;
      return packed.length;
    },

    svlb_regex_replace_buf(
      handle,
      subject,
      subjectLength,
      replacement,
      replacementLength,
      isGlobal,
      resultCell,
      countCell,
    ) {
      const answer = call(
        replace,
        retain(handle),
        toText(subject, subjectLength),
        toText(replacement, replacementLength),
        runtime._PyLong_FromLong(isGlobal === 0 ? 1 : 0),
      );
      if (answer === 0) return takeFailure();
      const count = runtime._PyBytes_AsString(answer);
      runtime.HEAPU8.copyWithin(countCell, count, count + 4);
      return leaveBytes(answer, 4, resultCell);
    },

    svlb_regex_free: (handle) => runtime._Py_DecRef(handle),
  };
}
