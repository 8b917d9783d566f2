import { Finder } from "./machine/finder.ts";
import { PatternError } from "./pattern/pattern-error.ts";
import { type ParsedPattern, parsePattern } from "./pattern/pattern-parser.ts";
import { compile } from "./program/compiler.ts";
import type { Program } from "./program/operations.ts";
import { parseReplacement, type ReplacementPart } from "./replacement.ts";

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

/** Prepares what the first run would otherwise wait for. */
export function main(): void {
  javaMatches("\\b(?:a|b)+", "a", 0, true);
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
  const finder = new Finder(compiled.program, text);
  const width = finder.groupCount * 2;
  let offsets = new Int32Array(width * 16);
  let length = 0;
  for (let groups = finder.find(); groups; groups = global ? finder.find() : undefined) {
    if (length === offsets.length) {
      const larger = new Int32Array(offsets.length * 2);
      larger.set(offsets);
      offsets = larger;
    }
    for (let index = 0; index < width; index++) offsets[length++] = groups[index]!;
  }
  return [offsets.slice(0, length), length / width, finder.groupCount, null];
}

/** Replaces the first match or all of them. */
export function javaSubstitute(
  pattern: string,
  text: string,
  flags: number,
  replacement: string,
  global: boolean,
): Substitution {
  let end = 0;
  const substitution = expandAll(pattern, text, flags, replacement, global, (groups) => {
    const between = text.slice(end, groups[0]);
    end = groups[1]!;
    return between;
  });
  if (substitution.length === 2) return substitution;
  const [[result, count]] = substitution;
  return [[result + text.slice(end), count]];
}

/** The expanded replacements alone, joined. */
export function javaSubstituteList(
  pattern: string,
  text: string,
  flags: number,
  replacement: string,
  global: boolean,
): Substitution {
  return expandAll(pattern, text, flags, replacement, global, () => "");
}

/** Joins, for each match, what `before` gives for it and the expanded replacement. */
function expandAll(
  pattern: string,
  text: string,
  flags: number,
  replacement: string,
  global: boolean,
  before: (groups: Int32Array) => string,
): Substitution {
  const compiled = getCompiled(pattern, flags);
  if (compiled instanceof PatternError) {
    return [null, ["PatternSyntaxException", compiled.message, pattern, compiled.index]];
  }
  const finder = new Finder(compiled.program, text);
  // Java looks at the replacement only when there is something to replace.
  let parts: ReplacementPart[] | undefined;
  let result = "";
  let count = 0;
  for (let groups = finder.find(); groups; groups = global ? finder.find() : undefined) {
    parts ??= parseReplacement(replacement, finder.groupCount, compiled.groupNames);
    result += before(groups);
    for (const part of parts) {
      if (typeof part === "string") result += part;
      else if (groups[part * 2]! >= 0) {
        result += text.slice(groups[part * 2], groups[part * 2 + 1]);
      }
    }
    count++;
  }
  return [[result, count]];
}
