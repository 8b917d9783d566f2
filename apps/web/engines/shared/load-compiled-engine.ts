import { createRenewedEngine, type Renewal } from "./renewed-engine.ts";

/** Loads a compiled module for a worker; the answer runs work on the engine that `create` makes of it. */
export async function loadCompiledEngine<Engine extends { module: { memory: WebAssembly.Memory } }>(
  moduleUrl: string,
  create: (program: WebAssembly.Module) => Engine,
  renewal?: Renewal,
): Promise<<Result>(work: (engine: Engine) => Result) => Result> {
  const program = await WebAssembly.compileStreaming(fetch(moduleUrl));
  return createRenewedEngine(() => create(program), renewal);
}
