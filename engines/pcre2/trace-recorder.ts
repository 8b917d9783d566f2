import {
  DEBUG_TRACE_EVENT_KINDS,
  DEBUG_TRACE_OUTCOMES,
  DEFAULT_DEBUG_EVENT_LIMIT,
  type DebugTrace,
  type DebugTraceOutcome,
  getCodes,
} from "../debug-trace.ts";
import { type CompiledModule, readTerminatedUtf16 } from "../shared/engine-memory.ts";
import type { DebugCallback } from "./pcre2-module.ts";

export interface TraceRecorder {
  /** Filled in place while the match runs. */
  trace: DebugTrace;
  record: DebugCallback;
}

const eventKinds = getCodes(DEBUG_TRACE_EVENT_KINDS);
const outcomes = getCodes(DEBUG_TRACE_OUTCOMES);

/** Results of a frame or an attempt; other negative ones are errors. */
const MATCHED = 1;
const NO_MATCH = 0;
/** A verb such as (*COMMIT) ended it. */
const FIRST_VERB = -997;
const LAST_VERB = -993;

/** The recorder's answers to the engine. */
const GO_ON = 0;
const PCRE2_ERROR_CALLOUT = -37;

/** Over all lists of a trace; a capture takes two. */
const MOST_CAPTURE_WORDS = 2_000_000;

/**
 * Turns the engine's debug records into a trace: a root path for each attempt at a start position and
 * a child path for every frame that the matcher enters. It stops the match at the event limit.
 */
export function createTraceRecorder(
  module: CompiledModule,
  groupNames: (string | null)[],
  eventLimit = DEFAULT_DEBUG_EVENT_LIMIT,
  recordCaptures = true,
): TraceRecorder {
  const trace = createTrace(eventLimit, groupNames);
  const { events, paths, marks } = trace;
  let lists = trace.captureLists;
  /** The words of the latest list, and where it stands. */
  let latestList = -1;
  let listsEnd = 0;
  let captureWords = 0;
  const markIndices = new Map<number, number>();
  /** By the frames' numbers, which are their depths: their paths, and where their latest item stands. */
  const framePaths: number[] = [];
  const frameItems: number[] = [];
  let attempt = 0;
  let rootPathId = 0;
  let memory = new Int32Array(module.memory.buffer);

  function openPath(frame: number, parentFrame: number): void {
    const id = paths.length++;
    const isRoot = parentFrame < 0;
    if (isRoot) {
      attempt++;
      rootPathId = id;
    }
    const origin = isRoot ? -1 : frameItems[parentFrame]!;
    paths.parentId[id] = isRoot ? -1 : framePaths[parentFrame]!;
    paths.attempt[id] = attempt;
    paths.originOffset[id] = origin === -1 ? 0 : events.sourceOffset[origin]!;
    paths.originLength[id] = origin === -1 ? -1 : events.sourceLength[origin]!;
    paths.endEvent[id] = -1;
    framePaths[frame] = id;
    frameItems[frame] = -1;
  }

  function closeRootPath(outcome: DebugTraceOutcome): void {
    paths.endEvent[rootPathId] = events.length - 1;
    paths.outcome[rootPathId] = outcomes[outcome];
  }

  /** Stores start and end of each group, unless the event before has the same; -1 when full. */
  function storeCaptures(address: number, length: number): number {
    const start = address >>> 2;
    if (latestList !== -1 && lists[latestList] === length) {
      let index = 0;
      while (index < length && lists[latestList + 1 + index] === memory[start + index]) index++;
      if (index === length) return latestList;
    }
    captureWords += length;
    if (captureWords > MOST_CAPTURE_WORDS) return -1;
    if (listsEnd + length >= lists.length) {
      const longer = new Int32Array(2 * lists.length + length);
      longer.set(lists);
      lists = trace.captureLists = longer;
    }
    latestList = listsEnd;
    lists[listsEnd++] = length;
    for (let index = 0; index < length; index++) lists[listsEnd++] = memory[start + index]!;
    return latestList;
  }

  function storeMark(address: number): number {
    let index = markIndices.get(address);
    if (index === undefined) {
      index = marks.push(readTerminatedUtf16(module, address)) - 1;
      markIndices.set(address, index);
    }
    return index;
  }

  function record(address: number): number {
    // The memory may have grown. The words' meaning stands in `source/trace.h`.
    if (memory.buffer !== module.memory.buffer) memory = new Int32Array(module.memory.buffer);
    const at = address >>> 2;
    const kind = memory[at]!;
    const frame = memory[at + 1]!;
    const parentFrame = memory[at + 2]!;
    const result = memory[at + 3]!;
    const isFinish = kind === eventKinds.finish;
    const index = events.length;

    if (isFinish && result === MATCHED && events.kind[index - 1] === eventKinds.match) return GO_ON;
    const isFull = index >= eventLimit;
    const hasCaptures = recordCaptures && !isFinish && !isFull;
    const captures = hasCaptures ? storeCaptures(memory[at + 9]!, 2 * memory[at + 8]!) : -1;
    if (isFull || (hasCaptures && captures === -1)) {
      trace.limitReached = isFull ? "events" : "captures";
      return PCRE2_ERROR_CALLOUT;
    }

    events.length++;
    events.kind[index] = kind;
    events.matchStart[index] = memory[at + 6]!;
    events.inputPosition[index] = isFinish ? -1 : memory[at + 7]!;
    events.captures[index] = captures;
    events.mark[index] = isFinish || memory[at + 11] === 0 ? -1 : storeMark(memory[at + 11]!);
    events.result[index] = result;
    events.sourceLength[index] = -1;

    if (kind === eventKinds.attempt) openPath(frame, -1);
    else if (kind === eventKinds.enter) openPath(frame, parentFrame);
    else if (kind === eventKinds.item) {
      events.sourceOffset[index] = memory[at + 4]!;
      events.sourceLength[index] = memory[at + 5]!;
      events.backtracked[index] = (memory[at + 12]! >> 1) & 1;
      frameItems[frame] = index;
    }
    events.pathId[index] = isFinish ? rootPathId : framePaths[frame]!;

    if (kind === eventKinds.return && parentFrame < 0)
      closeRootPath(getReturnOutcome(frame, result));
    else if (isFinish || kind === eventKinds.match) closeRootPath(getAttemptOutcome(result));
    return GO_ON;
  }

  return { trace, record };
}

/** Room for the longest trace: memory that nobody writes to costs nothing. */
function createTrace(eventLimit: number, groupNames: (string | null)[]): DebugTrace {
  const words = () => new Int32Array(eventLimit);
  const bytes = () => new Uint8Array(eventLimit);
  return {
    events: {
      length: 0,
      kind: bytes(),
      backtracked: bytes(),
      pathId: words(),
      sourceOffset: words(),
      sourceLength: words(),
      inputPosition: words(),
      matchStart: words(),
      captures: words(),
      mark: words(),
      result: words(),
    },
    paths: {
      length: 0,
      parentId: words(),
      attempt: words(),
      originOffset: words(),
      originLength: words(),
      endEvent: words(),
      outcome: bytes(),
    },
    captureLists: new Int32Array(1024),
    marks: [],
    groupNames,
    limitReached: null,
  };
}

/** How an attempt ended whose last frame returned to none. */
function getReturnOutcome(frame: number, result: number): DebugTraceOutcome {
  if (frame !== 0) return "discarded";
  return result === NO_MATCH ? "failed" : "returned";
}

function getAttemptOutcome(result: number): DebugTraceOutcome {
  if (result === MATCHED) return "matched";
  const isVerb = result >= FIRST_VERB && result <= LAST_VERB;
  return result === NO_MATCH || isVerb ? "failed" : "halted";
}
