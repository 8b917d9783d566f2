import { readFile } from "node:fs/promises";
import type { MatchPayload, MatchWorkerOptions } from "../worker-messages.ts";
import { findMatches } from "./find-matches.ts";
import { createPcre2Engine, type Pcre2Engine } from "./pcre2-engine.ts";
import { loadPcre2Module } from "./pcre2-module.ts";

const MODULE = new URL("../../../../engines/dist/pcre2lib.wasm", import.meta.url);

/** For tests in Node: the built module; `npx tsx engines/build.ts pcre2` makes it. */
export async function loadTestEngine(): Promise<Pcre2Engine> {
  return createPcre2Engine(
    await loadPcre2Module(await WebAssembly.compile(await readFile(MODULE))),
  );
}

/** Finds matches as the worker does. */
export function match(
  engine: Pcre2Engine,
  [regex, flags, testString]: [regex: string, flags: string, testString: string],
  options: Partial<MatchWorkerOptions> = {},
) {
  const payload: MatchPayload = { regex, flags, testString, delimiter: "/" };
  return findMatches(engine, payload, {
    flavor: "pcre2",
    isDebugging: false,
    calculateSteps: false,
    ...options,
  });
}
