import { compileTestModule } from "../shared/test-modules.ts";
import { keepRustEngine } from "./keep-engine.ts";

/** For tests in Node: the built modules. */
export const loadTestEngine = () =>
  keepRustEngine({
    crate: compileTestModule("rust.wasm"),
    collector: compileTestModule("rust-collector.wasm"),
  });
