import type { MatchGetters } from "../shared/match-getters.ts";

/** The functions of `engines/re2`. Handles and addresses are 32-bit words, lengths count bytes. */
export interface Re2Module extends MatchGetters {
  RE2_CreateRegex(pattern: number, length: number): number;
  RE2_DeleteRegex(regex: number): void;
  RE2_GetCaptureGroupCount(regex: number): number;
  RE2_GetNamedGroupName(regex: number, group: number): number;
  RE2_CreateSubject(text: number, length: number): number;
  RE2_DeleteSubject(subject: number): void;
  RE2_MatchAll(regex: number, subject: number, all: number): number;
  RE2_GetLastError(): number;
}
