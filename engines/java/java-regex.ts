import { findMatches } from "./machine/machine.ts";
import { PatternError } from "./pattern/pattern-error.ts";
import { type ParsedPattern, parsePattern } from "./pattern/pattern-parser.ts";
import { compile } from "./program/compiler.ts";
import { parseReplacement } from "./replacement.ts";
import type { Program } from "./source/operations.ts";

/** A message and the index in the pattern that it is about. */
export type PatternFault = readonly [message: string, index: number];

export type MatchList = readonly [
  /** For each match the start and end of each group, in UTF-16 code units; -1 for a group without part. */
  offsets: Int32Array<ArrayBuffer>,
  matchCount: number,
  /** Including the whole match. */
  groupCount: number,
  fault: PatternFault | null,
];

export type Substitution =
  | readonly [readonly [result: string, replacementCount: number]]
  | readonly [null, readonly [kind: string, message: string, pattern: string, index: number]];

interface CompiledPattern extends Pick<ParsedPattern, "groupNames"> {
  readonly program: Program;
}

let cached: { pattern: string; flags: number; compiled: CompiledPattern } | undefined;

function getCompiled(pattern: string, flags: number): CompiledPattern | PatternError {
  if (cached?.pattern === pattern && cached.flags === flags) return cached.compiled;
  try {
    const parsed = parsePattern(pattern, flags);
    const compiled = { program: compile(parsed), groupNames: parsed.groupNames };
    cached = { pattern, flags, compiled };
    return compiled;
  } catch (error) {
    if (error instanceof PatternError) return error;
    throw error;
  }
}

/** Together these patterns make use of most that a pattern can hold. */
const WARM_UP_PATTERNS = [
  "(?i)^(\\w+)\\s*=\\s*(\\w*?)\\1?$",
  "\\b(?:a|b+?|ab|(?:c|dd){2,3}|[^x])*?(?=e)|(?<!a)b|(?<=a{1,3})c|(?!d)\\w+ ",
  "(?:(?:a|aa)+b)+|(?>ab*|c)d|(?:ab){2}|(e)+|(?:f?)*+|.{2,}?g|\\R|\\X",
];
const WARM_UP_TEXT = "aab = aab\n\u00e9 aaaab abab cdd ee \ud83d\ude00 efg;".repeat(20);
const WARM_UP_ROUNDS = 5;

/**
 * Prepares the engine: the host makes code quick only after it has run for a while.
 */
export function main(): void {
  for (let round = 0; round < WARM_UP_ROUNDS; round++) {
    for (const pattern of WARM_UP_PATTERNS) javaMatches(pattern, WARM_UP_TEXT, 8, true);
  }
}

/** Finds the first match or all of them. `flags` are the flag constants of `java.util.regex.Pattern`. */
export function javaMatches(
  pattern: string,
  text: string,
  flags: number,
  global: boolean,
): MatchList {
  const compiled = getCompiled(pattern, flags);
  if (compiled instanceof PatternError) {
    return [new Int32Array(), 0, 0, [compiled.message, compiled.index]];
  }
  const { groupCount } = compiled.program;
  const offsets = findMatches(compiled.program, text, global);
  return [offsets, offsets.length / (groupCount * 2), groupCount, null];
}

/** Replaces the first match or all of them. */
export function javaSubstitute(
  pattern: string,
  text: string,
  flags: number,
  replacement: string,
  global: boolean,
): Substitution {
  return expand(pattern, text, flags, replacement, global, true);
}

/** The expanded replacements alone, joined. */
export function javaSubstituteList(
  pattern: string,
  text: string,
  flags: number,
  replacement: string,
  global: boolean,
): Substitution {
  return expand(pattern, text, flags, replacement, global, false);
}

function expand(
  pattern: string,
  text: string,
  flags: number,
  replacement: string,
  global: boolean,
  keepsText: boolean,
): Substitution {
  const compiled = getCompiled(pattern, flags);
  if (compiled instanceof PatternError) {
    return [null, ["PatternSyntaxException", compiled.message, pattern, compiled.index]];
  }
  const { program, groupNames } = compiled;
  const offsets = findMatches(program, text, global);
  // Java looks at the replacement only when there is something to replace.
  const parts =
    offsets.length > 0 ? parseReplacement(replacement, program.groupCount, groupNames) : [];
  const width = program.groupCount * 2;
  let result = "";
  let end = 0;
  for (let match = 0; match < offsets.length; match += width) {
    if (keepsText) result += text.slice(end, offsets[match]);
    end = offsets[match + 1]!;
    for (const part of parts) {
      if (typeof part === "string") {
        result += part;
      } else {
        const group = match + part * 2;
        if (offsets[group]! >= 0) result += text.slice(offsets[group], offsets[group + 1]);
      }
    }
  }
  if (keepsText) result += text.slice(end);
  return [[result, offsets.length / width]];
}
