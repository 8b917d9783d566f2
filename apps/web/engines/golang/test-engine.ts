import { startModule } from "../shared/start-module.ts";
import { compileTestModule } from "../shared/test-modules.ts";
import { findMatches } from "./find-matches.ts";
import { createRe2Engine, type Re2Engine } from "./re2-engine.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () => createRe2Engine(startModule(compileTestModule("re2.wasm")));

/** Finds matches as the worker does. */
export const match = (
  engine: Re2Engine,
  [regex, flags, testString]: [regex: string, flags: string, testString: string],
) => findMatches(engine, { regex, flags, testString, delimiter: "`" }).packedMatchResult;
