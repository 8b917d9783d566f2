/*
 * Runs each substitution request on the Rust engine, which is loaded before serving starts;
 * extraction mode picks the list of replacements over the replaced text.
 */
import { serveSubstitutions } from "../serve-engine.ts";
import { loadRustEngine } from "./load-engine.ts";

const withEngine = await loadRustEngine();
serveSubstitutions(({ regex, flags, delimiter, testString, substString }, { extractionMode }) =>
  withEngine(({ runReplace, runReplaceList }) => {
    const run = extractionMode ? runReplaceList : runReplace;
    return run(regex, flags, delimiter, testString, substString);
  }),
);
