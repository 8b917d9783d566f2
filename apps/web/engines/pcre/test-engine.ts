import { compileTestModule } from "../shared/test-modules.ts";
import { createPcreEngine } from "./pcre-engine.ts";
import { createPcreModule } from "./pcre-module.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () =>
  createPcreEngine(createPcreModule(compileTestModule("pcrelib.wasm")));
