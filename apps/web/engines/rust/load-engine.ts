import crateUrl from "../../../../engines/dist/rust.wasm?url";
import collectorUrl from "../../../../engines/dist/rust-collector.wasm?url";
import { keepRustEngine } from "./keep-engine.ts";

/** Loads the engine for a worker; the answer runs work on it. */
export async function loadRustEngine() {
  const [crate, collector] = await Promise.all(
    [crateUrl, collectorUrl].map((url) => WebAssembly.compileStreaming(fetch(url))),
  );
  return keepRustEngine({ crate: crate!, collector: collector! });
}
