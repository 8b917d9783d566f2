import type { DebugTrace, PatternSpan } from "../../../engines/index.ts";
import type { PatternNode, PatternSourceMap } from "./pattern-source-map.ts";

/**
 * A way through the containers, from the attempt inwards. Equal ways are one record, so a deep recursion
 * is compared as quickly as a flat pattern.
 */
export interface ContainerPlace {
  /** Null for the attempt. */
  node: PatternNode | null;
  outer: ContainerPlace | null;
  depth: number;
  inner: Map<PatternNode, ContainerPlace>;
}

/** A subroutine call or recursion that the engine is in. */
export interface CallFrame {
  target: PatternSpan;
  /** The call's own place. */
  place: ContainerPlace;
  outer: CallFrame | null;
}

const isWithin = (offset: number, { offset: start, length }: PatternSpan): boolean =>
  offset >= start && offset < start + length;

export type PlaceFinder = ReturnType<typeof createPlaceFinder>;

/** Tells which containers stand around an operation, those of the calls that led there included. */
export function createPlaceFinder(paths: DebugTrace["paths"], sourceMap: PatternSourceMap) {
  const attempt: ContainerPlace = { node: null, outer: null, depth: 0, inner: new Map() };
  /** The call that each path of the trace is in; a path starts in that of its parent. */
  const calls: (CallFrame | null | undefined)[] = [];

  /** Where a node stands: within the call, and there within its own containers. */
  function getPlace(node: PatternNode, call: CallFrame | null): ContainerPlace {
    const isCalled = node.kind === "group" && node.source.offset === call?.target.offset;
    const outer = node.parent && !isCalled ? getPlace(node.parent, call) : (call?.place ?? attempt);
    let place = outer.inner.get(node);
    if (!place) {
      place = { node, outer, depth: outer.depth + 1, inner: new Map() };
      outer.inner.set(node, place);
    }
    return place;
  }

  /** The call that a path is in when it comes to a place of the pattern. */
  function getCall(path: number, offset: number): CallFrame | null {
    // Not by recursion: thousands of paths can open one in the other before any has an operation.
    const unknown: number[] = [];
    let known = path;
    while (known !== -1 && calls[known] === undefined) {
      unknown.push(known);
      known = paths.parentId[known]!;
    }
    let call = known === -1 ? null : leaveCall(known, calls[known]!, offset);
    while (unknown.length > 0) {
      const next = unknown.pop()!;
      call = leaveCall(next, enterCall(next, call, offset), offset);
    }
    return call;
  }

  /** The call from which a path was opened, if it was one. */
  function enterCall(path: number, outer: CallFrame | null, offset: number): CallFrame | null {
    const origin = paths.originLength[path] === -1 ? -1 : paths.originOffset[path]!;
    const node = sourceMap[origin]?.node;
    if (!node?.target) return outer;
    // A lazy call is first tried without the call: then the path goes on behind it.
    const isSkipped = isWithin(origin, node.target) && offset > origin;
    return isSkipped ? outer : { target: node.target, place: getPlace(node, outer), outer };
  }

  /** The first item outside has the call behind it; the end of the pattern lies outside of all. */
  function leaveCall(path: number, call: CallFrame | null, offset: number): CallFrame | null {
    const current = call && !isWithin(offset, call.target) ? call.outer : call;
    calls[path] = current;
    return current;
  }

  return {
    attempt,
    getPlace,
    getCall,
    /** Notes that a path has come to the end of the called group. */
    endCall(path: number, call: CallFrame): void {
      calls[path] = call.outer;
    },
  };
}
