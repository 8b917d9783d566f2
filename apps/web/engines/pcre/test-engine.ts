import { startModule } from "../shared/start-module.ts";
import { compileTestModule } from "../shared/test-modules.ts";
import { findMatches } from "./find-matches.ts";
import { createPcreEngine, type PcreEngine } from "./pcre-engine.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () =>
  createPcreEngine(startModule(compileTestModule("pcrelib.wasm")));

/** Finds matches as the worker does. */
export const match = (
  engine: PcreEngine,
  [regex, flags, testString]: [regex: string, flags: string, testString: string],
  calculateSteps = false,
) =>
  findMatches(
    engine,
    { regex, flags, testString, delimiter: "/" },
    { flavor: "pcre", isDebugging: false, calculateSteps },
  );
