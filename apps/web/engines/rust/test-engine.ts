import { compileTestModule } from "../shared/test-modules.ts";
import { createRustEngine } from "./rust-engine.ts";
import { createRustModule } from "./rust-module.ts";

/** For tests in Node: the built module. */
export const loadTestEngine = () =>
  createRustEngine(createRustModule(compileTestModule("rust.wasm")));
