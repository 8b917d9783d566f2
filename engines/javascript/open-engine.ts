/*
 * Runs patterns on the host's own RegExp: matching goes to findMatches, replacing to extract or
 * substitute, as extractionMode says. forgetLastMatch stands in finally blocks, so it also runs
 * when a pattern or replacement throws.
 */
import type { Engine } from "../engine.ts";
import { forgetLastMatch } from "./cached-regex.ts";
import { findMatches } from "./find-matches.ts";
import { extract, substitute } from "./substitute.ts";

/** The engine of the host itself. */
export async function openEngine(): Promise<Engine> {
  return {
    match(payload) {
      try {
        return { packedMatchResult: findMatches(payload) };
      } finally {
        forgetLastMatch();
      }
    },
    substitute(payload, { extractionMode }) {
      try {
        return extractionMode ? extract(payload) : substitute(payload);
      } finally {
        forgetLastMatch();
      }
    },
  };
}
