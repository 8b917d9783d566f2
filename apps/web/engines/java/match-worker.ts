/*
 * Serves match requests with the Java engine, running its `main` before the first;
 * `classifyJavaError` turns thrown errors into answers.
 */
import { main } from "../../../../engines/java/index.ts";
import { serveMatches } from "../serve-engine.ts";
import { findMatches } from "./find-matches.ts";
import { classifyJavaError } from "./java-errors.ts";

main();
serveMatches((payload) => ({ packedMatchResult: findMatches(payload) }), classifyJavaError);
