import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isIntegerString, startsWithDigit } from "../../frame/scanner.ts";
import { type ParserState, updateStatus } from "../../frame/state.ts";
import type { GroupToken } from "../../frame/tokens.ts";
import { recordGroup } from "../groups/index.ts";

/** The highest number that a .NET group can have. */
export const MAX_DOTNET_GROUP_NUMBER = 2_147_483_647;

/** The key of a .NET group's name: a name written in digits alone is a group number. */
export function toNumberIfInteger(text: string): number | string {
  return isIntegerString(text, false) ? Number(text) : text;
}

export function validateDotnetGroupName(name: string): ParserErrorCode | undefined {
  if (!startsWithDigit(name)) return undefined;
  const isNumber = /^[1-9][0-9]*$/.test(name) && Number(name) <= MAX_DOTNET_GROUP_NUMBER;
  return isNumber ? undefined : ParserErrorCode.DOTNET_GROUP_NAME_INVALID;
}

/**
 * Counts a .NET capture group and makes it findable.
 *
 * `key` is the number of an unnamed group, and the `toNumberIfInteger` of a named one's name. An unnamed group and one
 * that is named by the same number are one group. Other names get their numbers in `numberDotnetNamedGroups`.
 */
export function registerDotnetGroup(
  opener: GroupToken,
  state: ParserState,
  key: number | string,
): void {
  if (!opener.isComplete) return;
  const { status, tables } = state;
  const name = opener.subpattern;
  let { captureGroupCount, numericCaptureGroupCount } = status;
  if (name === undefined) {
    numericCaptureGroupCount += 1;
    if (typeof key === "number") tables.subpatternByNumber[key] = key;
  } else if (!tables.tokenBySubpattern.has(name)) {
    tables.subpatternNames.push(name);
    if (typeof key === "number") {
      tables.subpatternByNumber[key] = name;
      tables.subpatternByName.set(name, key);
    }
  }
  if (!tables.firstTokenBySubpattern.has(key)) captureGroupCount += 1;
  setGroupCounts(state, captureGroupCount, numericCaptureGroupCount);
  recordGroup(state, key, opener);
  if (name !== undefined) recordGroup(state, name, opener);
}

function setGroupCounts(
  state: ParserState,
  captureGroupCount: number,
  numericCaptureGroupCount: number,
): void {
  updateStatus(state, {
    captureGroupCount,
    numericCaptureGroupCount,
    namedCaptureGroupCount: captureGroupCount - numericCaptureGroupCount,
  });
}

/**
 * Gives the named groups of a .NET pattern their numbers, once all of it has been read.
 *
 * First come the unnamed groups, then the numbers that suppressed captures keep, then the names in order of appearance,
 * past the numbers that serve as names.
 */
export function numberDotnetNamedGroups(state: ParserState): void {
  const { status, tables } = state;
  const { subpatternByName, subpatternByNumber, firstTokenBySubpattern, tokenBySubpattern } =
    tables;
  let { captureGroupCount, numericCaptureGroupCount } = status;
  for (let i = 0; i < status.suppressedCaptureGroupCount; i++) {
    numericCaptureGroupCount += 1;
    if (subpatternByNumber[numericCaptureGroupCount] === undefined) {
      subpatternByNumber[numericCaptureGroupCount] = numericCaptureGroupCount;
      captureGroupCount += 1;
    }
  }
  setGroupCounts(state, captureGroupCount, numericCaptureGroupCount);

  let next = numericCaptureGroupCount + 1;
  for (const opener of tables.allGroups) {
    const name = opener.subpattern;
    if (name === undefined) continue;
    let groupNumber = subpatternByName.get(name);
    if (groupNumber === undefined) {
      while (subpatternByNumber[next] !== undefined) next += 1;
      groupNumber = next;
      next += 1;
      subpatternByName.set(name, groupNumber);
      subpatternByNumber[groupNumber] = name;
      firstTokenBySubpattern.set(groupNumber, opener);
      tokenBySubpattern.set(groupNumber, tokenBySubpattern.get(name) ?? opener);
    }
    opener.groupNumber = groupNumber;
  }
}
