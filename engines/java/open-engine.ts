/*
 * Calls `main` before handing out `match` and `substitute`, which both run inside
 * `withStackErrors`; only match results get wrapped, as `packedMatchResult`.
 */
import type { Engine } from "../engine.ts";
import { findMatches } from "./find-matches.ts";
import { withStackErrors } from "./java-errors.ts";
import { main } from "./java-regex.ts";
import { substitute } from "./substitute.ts";

export async function openEngine(): Promise<Engine> {
  main();
  return {
    match: (payload) => withStackErrors(() => ({ packedMatchResult: findMatches(payload) })),
    substitute: (payload, options) => withStackErrors(() => substitute(payload, options)),
  };
}
