/*
 * Checks the engines rather than the parser: they must refuse the patterns that native builds of
 * the libraries refused, and accept the others. Each row brings its pattern lists, the recorded
 * refusals and a function that compiles a pattern; the lists are joined and put to a recorded and
 * a compiling judge.
 */
import { expect, test } from "vitest";
import { loadTestEngine as loadRe2Engine } from "../../../../apps/web/engines/golang/test-engine.ts";
import { loadTestEngine as loadPcreEngine } from "../../../../apps/web/engines/pcre/test-engine.ts";
import { loadTestEngine as loadPosixEngine } from "../../../../apps/web/engines/posix/test-engine.ts";
import { compilingJudge, listPatterns, recordedJudge } from "./disagreements.ts";
import golangRefusals from "./golang.refused.txt?raw";
import golangPatterns from "./golang.txt?raw";
import pcreRefusals from "./pcre.refused.txt?raw";
import pcrePatterns from "./pcre.txt?raw";
import pcre2Patterns from "./pcre2.txt?raw";
import breRefusals from "./posix-bre.refused.txt?raw";
import brePatterns from "./posix-bre.txt?raw";
import ereRefusals from "./posix-ere.refused.txt?raw";
import erePatterns from "./posix-ere.txt?raw";

const re2 = loadRe2Engine();
const pcre = loadPcreEngine();
/**
 * This one engine serves both POSIX rows, which pass it their flavour as the last argument.
 */
const posix = loadPosixEngine();

// The recordings come from usual builds of the same libraries, the POSIX one with ICU.
test.each<[name: string, lists: string[], refusals: string, compile: (pattern: string) => unknown]>(
  [
    ["golang", [golangPatterns], golangRefusals, (it) => re2.compilePattern(it, "")],
    ["pcre", [pcre2Patterns, pcrePatterns], pcreRefusals, (it) => pcre.compilePattern(it, "")],
    ["posix_ere", [erePatterns], ereRefusals, (it) => posix.compilePattern(it, "", "posix_ere")],
    ["posix_bre", [brePatterns], breRefusals, (it) => posix.compilePattern(it, "", "posix_bre")],
  ],
)("the %s engine refuses what the native library does", (_, lists, refusals, compile) => {
  const patterns = lists.flatMap(listPatterns);
  const findNativeError = recordedJudge(patterns, refusals);
  const findEngineError = compilingJudge(compile);
  // Keeps the patterns on which the two judges differ, in either direction. Without a recorded
  // message the engine must find no error; with one, its own message must begin with the recorded
  // text. Where the engine accepts a pattern that was refused, the optional call gives undefined,
  // and its negation puts the pattern on the list.
  const differences = patterns.filter((pattern) => {
    const message = findNativeError(pattern);
    // Behind the message our engines may tell the place in the pattern.
    return message === undefined
      ? findEngineError(pattern) !== undefined
      : !findEngineError(pattern)?.startsWith(message);
  });
  expect(differences).toEqual([]);
});
