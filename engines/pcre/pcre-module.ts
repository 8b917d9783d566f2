import type { MatchGetters } from "../shared/match-getters.ts";

/**
 * The functions of `engines/pcre`: the library's own for 16-bit code units, and those of its glue code.
 * Handles, addresses, lengths (in code units) and option words are all 32-bit words.
 */
export interface PcreModule extends MatchGetters {
  pcre16_compile(
    pattern: number,
    options: number,
    errorText: number,
    errorOffset: number,
    tables: number,
  ): number;
  pcre16_fullinfo(code: number, extra: number, what: number, where: number): number;
  getExtraAddress(): number;
  getStepCounterAddress(): number;
  SVLB_PCRE16_MatchAll(
    code: number,
    extra: number,
    subject: number,
    length: number,
    global: number,
    reserved: number,
  ): number;
}
