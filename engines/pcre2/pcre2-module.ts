import type { MatchGetters } from "../shared/match-getters.ts";
import { startModule } from "../shared/start-module.ts";

/**
 * The functions of `engines/pcre2`: the library's own for 16-bit code units, and those of its glue
 * code. Handles, addresses, lengths (in code units) and option words are all 32-bit words.
 */
interface Pcre2Exports extends MatchGetters {
  pcre2_compile_16(
    pattern: number,
    length: number,
    options: number,
    errorCode: number,
    errorOffset: number,
    context: number,
  ): number;
  pcre2_compile_context_create_16(generalContext: number): number;
  pcre2_compile_context_free_16(context: number): void;
  pcre2_set_compile_extra_options_16(context: number, options: number): number;
  pcre2_match_data_create_from_pattern_16(code: number, generalContext: number): number;
  pcre2_match_data_free_16(matchData: number): void;
  pcre2_match_context_create_16(generalContext: number): number;
  pcre2_match_context_free_16(context: number): void;
  pcre2_set_callout_16(context: number, callout: number, data: number): number;
  pcre2_pattern_info_16(code: number, what: number, where: number): number;
  pcre2_code_free_16(code: number): void;
  pcre2_get_error_message_16(errorCode: number, buffer: number, length: number): number;
  pcre2_substitute_16(
    code: number,
    subject: number,
    length: number,
    startOffset: number,
    options: number,
    matchData: number,
    matchContext: number,
    replacement: number,
    replacementLength: number,
    output: number,
    outputLength: number,
  ): number;
  SVLB_PCRE2_MatchAll(
    code: number,
    subject: number,
    length: number,
    matchData: number,
    matchContext: number,
    global: number,
    reserved: number,
  ): number;
  SVLB_SetDebugCallback(isOn: number): void;
  setStepCountingCallout(matchContext: number, counter: number): void;
}

/** Gets the address of one debug record; any answer but 0 ends the match with an error. */
export type DebugCallback = (record: number) => number;

/** A loaded PCRE2 module with its own memory. */
export interface Pcre2Module extends Pcre2Exports {
  /** While a callback is set, match-all reports all it does, and runs several times slower. */
  setDebugCallback(callback: DebugCallback | null): void;
}

export function startPcre2Module(program: WebAssembly.Module): Pcre2Module {
  let debugCallback: DebugCallback | null = null;
  const env = { debug_event: (record: number) => debugCallback?.(record) ?? 0 };
  const exports = startModule<Pcre2Exports>(program, { env });
  return {
    ...exports,
    setDebugCallback(callback) {
      debugCallback = callback;
      exports.SVLB_SetDebugCallback(callback ? 1 : 0);
    },
  };
}

/** The module's functions under the names that the library's documentation uses. */
export function createPcre2Bindings(module: Pcre2Module) {
  return {
    setDebugCallback: module.setDebugCallback,
    pcre2_compile: module.pcre2_compile_16,
    pcre2_compile_context_create: module.pcre2_compile_context_create_16,
    pcre2_compile_context_free: module.pcre2_compile_context_free_16,
    pcre2_set_compile_extra_options: module.pcre2_set_compile_extra_options_16,
    pcre2_match_data_create_from_pattern: module.pcre2_match_data_create_from_pattern_16,
    matchAll: module.SVLB_PCRE2_MatchAll,
    pcre2_pattern_info: module.pcre2_pattern_info_16,
    pcre2_match_data_free: module.pcre2_match_data_free_16,
    pcre2_code_free: module.pcre2_code_free_16,
    pcre2_match_context_create: module.pcre2_match_context_create_16,
    pcre2_match_context_free: module.pcre2_match_context_free_16,
    pcre2_set_callout: module.pcre2_set_callout_16,
    setStepCountingCallout: module.setStepCountingCallout,
    pcre2_substitute: module.pcre2_substitute_16,
  };
}
