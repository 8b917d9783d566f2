import { compileTestModule } from "../shared/test-modules.ts";
import { keepRustEngine } from "./keep-engine.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () => keepRustEngine(compileTestModule("rust.wasm"));
