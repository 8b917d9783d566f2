/*
 * Waits for the engine, then serves match requests by calling its `runMatch`.
 */
import { serveMatches } from "../serve-engine.ts";
import { loadPythonEngine } from "./load-engine.ts";

const withEngine = await loadPythonEngine();
serveMatches(({ regex, flags, testString }) => ({
  packedMatchResult: withEngine((engine) => engine.runMatch(regex, flags, testString)),
}));
