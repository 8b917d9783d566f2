/*
 * Lets code in Node run the built PCRE2 module through the `findMatches` of the worker, without a
 * worker or a page. An engine is loaded once by the caller and passed to each `match`.
 */
import { compileTestModule } from "../shared/test-modules.ts";
import type { MatchPayload, MatchWorkerOptions } from "../worker-messages.ts";
import { findMatches } from "./find-matches.ts";
import { createPcre2Engine, type Pcre2Engine } from "./pcre2-engine.ts";
import { startPcre2Module } from "./pcre2-module.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () =>
  createPcre2Engine(startPcre2Module(compileTestModule("pcre2lib.wasm")));

/** Finds matches as the worker does. */
export function match(
  engine: Pcre2Engine,
  [regex, flags, testString]: [regex: string, flags: string, testString: string],
  options: Partial<MatchWorkerOptions> = {},
) {
  const payload: MatchPayload = { regex, flags, testString, delimiter: "/" };
  // The caller's options are spread last and override the defaults, so `{ calculateSteps: true }`
  // changes that one alone.
  return findMatches(engine, payload, {
    flavor: "pcre2",
    isDebugging: false,
    calculateSteps: false,
    ...options,
  });
}
