import { startModule } from "../shared/start-module.ts";
import { compileTestModule } from "../shared/test-modules.ts";
import { createRe2Engine } from "./re2-engine.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () => createRe2Engine(startModule(compileTestModule("re2.wasm")));
