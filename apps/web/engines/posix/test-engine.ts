import type { RegexFlavor } from "@sievelab/regex-parser";
import { startModule } from "../shared/start-module.ts";
import { compileTestModule } from "../shared/test-modules.ts";
import { findMatches } from "./find-matches.ts";
import { createPosixEngine, type PosixEngine } from "./posix-engine.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () =>
  createPosixEngine(startModule(compileTestModule("eregex.wasm")));

/** Finds matches as the worker does. */
export const match = (
  engine: PosixEngine,
  [regex, flags, testString]: [regex: string, flags: string, testString: string],
  flavor: RegexFlavor = "posix_ere",
) =>
  findMatches(
    engine,
    { regex, flags, testString, delimiter: '"' },
    { flavor, isDebugging: false, calculateSteps: false },
  ).packedMatchResult;
