/*
 * Declares the calls into the WebAssembly module, whose results and last error are fetched by
 * further calls.
 */
import type { MatchGetters } from "../shared/match-getters.ts";

/** The functions of `engines/posix`. Handles and addresses are 32-bit words, lengths count bytes. */
export interface PosixModule extends MatchGetters {
  /**
   * Answers 0 on failure, with the reason in `ERegex_GetLastError`.
   */
  ERegex_CreateRegex(pattern: number, length: number, flags: number): number;
  ERegex_DeleteRegex(regex: number): void;
  ERegex_GetCaptureGroupCount(regex: number): number;
  ERegex_CreateSubject(text: number, length: number): number;
  ERegex_DeleteSubject(subject: number): void;
  /**
   * A negative answer is a failure.
   */
  ERegex_MatchAll(regex: number, subject: number, all: number): number;
  /**
   * Answers the result's length in bytes, or a negative number on failure.
   */
  ERegex_Replace(
    regex: number,
    subject: number,
    replacement: number,
    length: number,
    flags: number,
  ): number;
  ERegex_GetReplacement(): number;
  ERegex_GetReplacementCount(): number;
  ERegex_GetLastError(): number;
}
