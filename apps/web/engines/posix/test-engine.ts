import { compileTestModule } from "../shared/test-modules.ts";
import { createPosixEngine } from "./posix-engine.ts";
import { createPosixModule } from "./posix-module.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () =>
  createPosixEngine(createPosixModule(compileTestModule("eregex.wasm")));
