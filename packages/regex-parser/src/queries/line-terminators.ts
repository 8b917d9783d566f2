import { unescapeLineTerminator } from "../frame/flags.ts";

/** Every code unit that occurs in the escaped line terminators, once each. */
export function lineTerminatorCodeUnits(escaped: readonly string[]): number[];
export function lineTerminatorCodeUnits(
  escaped: readonly string[] | undefined,
): number[] | undefined;
export function lineTerminatorCodeUnits(
  escaped: readonly string[] | undefined,
): number[] | undefined {
  if (!escaped) return undefined;
  const characters = escaped.map(unescapeLineTerminator).join("");
  return [...new Set(Array.from(characters, (character) => character.charCodeAt(0)))];
}
