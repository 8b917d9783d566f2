import { EngineError } from "@sievelab/worker-client";
import { allocate, copyUtf16ToEngine, readUtf16, readWord } from "../shared/engine-memory.ts";
import { readNameTable } from "../shared/name-table.ts";
import { createOneEntryCache } from "../shared/one-entry-cache.ts";
import { type Pcre2Mode, parsePcre2Flags } from "./pcre2-flags.ts";
import { createPcre2Bindings, type Pcre2Module } from "./pcre2-module.ts";

/** What a pattern is compiled for; both extras make the library call out at every pattern item. */
export interface CompileOptions {
  mode: Pcre2Mode;
  calculateSteps?: boolean;
  isDebugging?: boolean;
}

/** A compiled pattern; its handles live as long as the entry stays in the cache. */
export interface CompiledPattern {
  regex: number;
  /** Options for pcre2_substitute. */
  matchBits: number;
  globalMatch: boolean;
  /** Indexed by group number, with 0 for the whole match; empty when no group has a name. */
  namedGroupNames: (string | null)[];
  /** Both are 0 in a substitution run, for which the library makes its own. */
  matchContext: number;
  matchData: number;
}

/** A text in engine memory; the length counts its UTF-16 code units. */
export interface EngineString {
  pointer: number;
  length: number;
}

export type Pcre2Engine = ReturnType<typeof createPcre2Engine>;

const PCRE2_ZERO_TERMINATED = 0xffffffff;
const PCRE2_INFO_CAPTURECOUNT = 4;
const PCRE2_INFO_NAMECOUNT = 17;
const PCRE2_INFO_NAMEENTRYSIZE = 18;
const PCRE2_INFO_NAMETABLE = 19;

const ERROR_MESSAGE_LENGTH = 256;

/** The library's own words for one of its codes. */
export function getErrorText(module: Pcre2Module, code: number): string {
  const buffer = allocate(module, 2 * ERROR_MESSAGE_LENGTH);
  const length = module.pcre2_get_error_message_16(code, buffer, ERROR_MESSAGE_LENGTH);
  const text = length > 0 ? readUtf16(module, buffer, length) : `Error ${code}`;
  module.free(buffer);
  return text;
}

/** One PCRE2 module with the latest pattern and texts that were handed to it. */
export function createPcre2Engine(module: Pcre2Module) {
  const bindings = createPcre2Bindings(module);

  /** Answers the handle of the code, or throws the library's message with the place in the pattern. */
  function compile(regex: string, optionBits: number, extraOptionBits: number): number {
    const context = extraOptionBits === 0 ? 0 : bindings.pcre2_compile_context_create(0);
    if (extraOptionBits !== 0) {
      if (context === 0) throw new EngineError("Unable to initialize PCRE2 compile context.");
      bindings.pcre2_set_compile_extra_options(context, extraOptionBits);
    }
    const pattern = copyUtf16ToEngine(module, regex);
    const errorCode = allocate(module, 8);
    const errorOffset = errorCode + 4;
    const code = bindings.pcre2_compile(
      pattern,
      PCRE2_ZERO_TERMINATED,
      optionBits,
      errorCode,
      errorOffset,
      context,
    );
    const error = code === 0 && {
      code: readWord(module, errorCode) | 0,
      offset: readWord(module, errorOffset),
    };
    module.free(errorCode);
    module.free(pattern);
    if (context !== 0) bindings.pcre2_compile_context_free(context);
    if (error) {
      throw new EngineError(`${getErrorText(module, error.code)} - offset: ${error.offset}`);
    }
    return code;
  }

  function readGroupNames(code: number): (string | null)[] {
    const cell = allocate(module, 4);
    const info = (what: number) => {
      bindings.pcre2_pattern_info(code, what, cell);
      return readWord(module, cell);
    };
    const entryCount = info(PCRE2_INFO_NAMECOUNT);
    const entryLength = info(PCRE2_INFO_NAMEENTRYSIZE);
    const address = info(PCRE2_INFO_NAMETABLE);
    const captureCount = info(PCRE2_INFO_CAPTURECOUNT);
    module.free(cell);
    return entryCount === 0
      ? []
      : readNameTable(module, { address, entryCount, entryLength, captureCount });
  }

  const compileOnce = createOneEntryCache(
    (regex: string, flags: string, mode: Pcre2Mode): CompiledPattern => {
      const { optionBits, extraOptionBits, matchBits, globalMatch } = parsePcre2Flags(flags, mode);
      const code = compile(regex, optionBits, extraOptionBits);
      const isMatch = mode === "match";
      return {
        regex: code,
        matchBits,
        globalMatch,
        namedGroupNames: readGroupNames(code),
        matchContext: isMatch ? bindings.pcre2_match_context_create(0) : 0,
        matchData: isMatch ? bindings.pcre2_match_data_create_from_pattern(code, 0) : 0,
      };
    },
    ({ regex, matchContext, matchData }) => {
      bindings.pcre2_match_data_free(matchData);
      bindings.pcre2_match_context_free(matchContext);
      bindings.pcre2_code_free(regex);
    },
  );

  const createStringCache = () =>
    createOneEntryCache(
      (text: string): EngineString => ({
        pointer: copyUtf16ToEngine(module, text),
        length: text.length,
      }),
      ({ pointer }) => module.free(pointer),
    );

  return {
    module,
    bindings,
    compilePattern: (regex: string, flags: string, options: CompileOptions) =>
      compileOnce(regex, widenFlags(flags, options), options.mode),
    createSubjectString: createStringCache(),
    createSubstString: createStringCache(),
  };
}

/**
 * Z makes the library call out at every item of the pattern. A trace also needs Y, without which the
 * library skips start positions that cannot match.
 */
function widenFlags(flags: string, { isDebugging, calculateSteps }: CompileOptions): string {
  if (isDebugging) return `${flags}YZ`;
  return calculateSteps ? `${flags}Z` : flags;
}
