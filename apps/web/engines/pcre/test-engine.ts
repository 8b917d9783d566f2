import { startModule } from "../shared/start-module.ts";
import { compileTestModule } from "../shared/test-modules.ts";
import { createPcreEngine } from "./pcre-engine.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () =>
  createPcreEngine(startModule(compileTestModule("pcrelib.wasm")));
