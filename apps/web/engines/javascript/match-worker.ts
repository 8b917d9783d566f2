/*
 * Serves match requests with the host's own regex engine, and calls `forgetLastMatch` after each,
 * whether it answered or threw.
 */
import { serveMatches } from "../serve-engine.ts";
import { forgetLastMatch } from "./cached-regex.ts";
import { findMatches } from "./find-matches.ts";

serveMatches((payload) => {
  try {
    return { packedMatchResult: findMatches(payload) };
  } finally {
    forgetLastMatch();
  }
});
