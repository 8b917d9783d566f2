import { compileTestModule } from "../shared/test-modules.ts";
import { createRe2Engine } from "./re2-engine.ts";
import { createRe2Module } from "./re2-module.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () => createRe2Engine(createRe2Module(compileTestModule("re2.wasm")));
