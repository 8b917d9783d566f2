import { EngineError } from "@sievelab/worker-client";
import type { MatchPayload } from "../worker-messages.ts";

/** The flags as the library's RegexOptions; g is none of them. */
const options: Record<string, number> = {
  g: 0,
  i: 1,
  m: 2,
  n: 4,
  s: 16,
  x: 32,
  R: 64,
  N: 1024,
};

/** What the library takes of a pattern and its flags. */
export function readDotnetPattern({ regex, flags, delimiter }: MatchPayload) {
  return {
    // In a verbatim string two double quotes stand for one; raw strings have longer delimiters.
    pattern: delimiter === '"' ? regex.replaceAll('""', '"') : regex,
    options: [...flags].reduce((word, flag) => word | getOption(flag), 0),
    isGlobal: flags.includes("g"),
  };
}

function getOption(flag: string): number {
  const option = options[flag];
  if (option === undefined) throw new EngineError(`Unknown flag '${flag}'`);
  return option;
}
