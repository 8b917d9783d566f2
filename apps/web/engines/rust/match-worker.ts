/*
 * Waits for the engine, then serves match requests; `runMatch` also needs the pattern's delimiter.
 */
import { serveMatches } from "../serve-engine.ts";
import { loadRustEngine } from "./load-engine.ts";

const withEngine = await loadRustEngine();
serveMatches(({ regex, flags, delimiter, testString }) => ({
  packedMatchResult: withEngine((engine) => engine.runMatch(regex, flags, delimiter, testString)),
}));
