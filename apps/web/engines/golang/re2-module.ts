import type { MatchGetters } from "../shared/match-getters.ts";
import { noSystemCalls } from "../shared/no-system-calls.ts";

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

export function createRe2Module(program: WebAssembly.Module): Re2Module {
  const { exports } = new WebAssembly.Instance(program, noSystemCalls);
  // The build of the module and this file must agree; its types say nothing of the functions.
  const module = exports as unknown as Re2Module & { _initialize(): void };
  module._initialize();
  return module;
}
