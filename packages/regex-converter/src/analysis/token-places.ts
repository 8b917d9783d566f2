/*
 * Tells from positions and parents what a group covers, what stands in it and which lookbehind is
 * around a token.
 */
import { type GroupToken, isLookbehind, type Span, type Token } from "@sievelab/regex-parser";

export function getExtent(group: GroupToken): Span {
  // A group that is never closed reaches no further than its opener.
  return { start: group.position.start, end: (group.closeGroup ?? group).position.end };
}

export function isInside(token: Token, group: GroupToken | undefined): boolean {
  return group !== undefined && holds(getExtent(group), token);
}

export function holds({ start, end }: Span, { position }: Token): boolean {
  // A span holds itself too.
  return position.start >= start && position.end <= end;
}

export function findLookbehind(token: Token): GroupToken | undefined {
  let around = token.parent;
  while (around && !isLookbehind(around)) around = around.parent;
  return around?.type === "group" ? around : undefined;
}
