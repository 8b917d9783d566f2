import { startModule } from "../shared/start-module.ts";
import { compileTestModule } from "../shared/test-modules.ts";
import { createPosixEngine } from "./posix-engine.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () =>
  createPosixEngine(startModule(compileTestModule("eregex.wasm")));
