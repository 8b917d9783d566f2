import {
  DEFAULT_DEBUG_EVENT_LIMIT,
  type DebugTrace,
  type DebugTraceEventKind,
  type DebugTracePath,
  type PatternSpan,
} from "../debug-trace.ts";
import { type CompiledModule, readTerminatedUtf16 } from "../shared/engine-memory.ts";
import type { DebugCallback } from "./pcre2-module.ts";

export interface TraceRecorder {
  /** Filled in place while the match runs. */
  trace: DebugTrace;
  record: DebugCallback;
}

/** The order is the numbering in `source/trace.h`. */
const EVENT_KINDS: DebugTraceEventKind[] = [
  "attempt",
  "enter",
  "item",
  "return",
  "resume",
  "finish",
  "match",
];

/** Results of a frame or an attempt; other negative ones are errors. */
const MATCH = 1;
const NO_MATCH = 0;
/** A verb such as (*COMMIT) ended it. */
const FIRST_VERB = -997;
const LAST_VERB = -993;

/** A bit of the record's last word. */
const REACHED_BY_BACKTRACKING = 2;

/** The recorder's answers to the engine. */
const GO_ON = 0;
const PCRE2_ERROR_CALLOUT = -37;

/** Over all events of a trace; a capture takes two. */
const MOST_CAPTURE_WORDS = 2_000_000;

/** A frame of the matcher, as far as the events have told of it. */
interface Frame {
  pathId: number;
  /** The latest pattern item that it came to. */
  source: PatternSpan | null;
}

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
  const trace: DebugTrace = { events: [], paths: [], groupNames, limitReached: null };
  const { events, paths } = trace;
  /** The frames at work, by their numbers, which are their depths. */
  const frames: Frame[] = [];
  let attempt = 0;
  let rootPathId = 0;
  let captureWords = 0;

  function getFrame(number: number): Frame {
    const frame = frames[number];
    if (!frame) throw new Error(`The engine reported an event of the unknown frame ${number}.`);
    return frame;
  }

  /** A frame's number is free again when a new one takes it or one below it goes on. */
  function dropFramesAbove(number: number): void {
    frames.length = Math.min(frames.length, number + 1);
  }

  function openPath(kind: "attempt" | "enter", frame: number, parentFrame: number): void {
    const id = paths.length;
    const parent = kind === "enter" ? frames[parentFrame] : undefined;
    if (kind === "attempt") {
      frames.length = 0;
      attempt++;
      rootPathId = id;
    }
    paths.push({
      id,
      parentId: parent?.pathId ?? null,
      attempt,
      origin: parent?.source ?? null,
      endEvent: null,
      outcome: "open",
    });
    frames[frame] = { pathId: id, source: null };
    dropFramesAbove(frame);
  }

  /** Start and end of each group; a loop, since every way to copy in one call is many times slower. */
  function readCaptures(address: number, length: number): number[] {
    const words = new Int32Array(module.memory.buffer, address >>> 0, length);
    const captures: number[] = [];
    for (const word of words) captures.push(word);
    return captures;
  }

  function closeRootPath(outcome: DebugTracePath["outcome"]): void {
    Object.assign(paths[rootPathId]!, { endEvent: events.length - 1, outcome });
  }

  function record(address: number): number {
    const memory = new DataView(module.memory.buffer);
    // The words' meaning stands in `source/trace.h`.
    const word = (index: number) => memory.getInt32(address + 4 * index, true);
    const kind = EVENT_KINDS[word(0)]!;
    const frame = word(1);
    const parentFrame = word(2);
    const result = word(3);
    const isFinish = kind === "finish";
    const captureLength = recordCaptures && !isFinish ? 2 * word(8) : 0;

    if (isFinish && result === MATCH && events.at(-1)?.kind === "match") return GO_ON;
    if (events.length >= eventLimit || captureWords + captureLength > MOST_CAPTURE_WORDS) {
      trace.limitReached = events.length >= eventLimit ? "events" : "captures";
      return PCRE2_ERROR_CALLOUT;
    }

    if (kind === "attempt" || kind === "enter") openPath(kind, frame, parentFrame);
    const source = kind === "item" ? { offset: word(4), length: word(5) } : null;
    if (source) getFrame(frame).source = source;
    captureWords += captureLength;
    events.push({
      kind,
      pathId: isFinish ? rootPathId : getFrame(frame).pathId,
      source,
      inputPosition: isFinish ? null : word(7),
      matchStart: word(6),
      captures: recordCaptures && !isFinish ? readCaptures(word(9), captureLength) : null,
      mark: isFinish || word(11) === 0 ? null : readTerminatedUtf16(module, word(11)),
      result,
      backtracked: kind === "item" && (word(12) & REACHED_BY_BACKTRACKING) !== 0,
    });

    if (kind === "return") {
      if (parentFrame < 0) closeRootPath(getReturnOutcome(frame, result));
      dropFramesAbove(parentFrame);
    } else if (isFinish || kind === "match") {
      closeRootPath(getAttemptOutcome(result));
      frames.length = 0;
    }
    return GO_ON;
  }

  return { trace, record };
}

/** How an attempt ended whose last frame returned to none. */
function getReturnOutcome(frame: number, result: number): DebugTracePath["outcome"] {
  if (frame !== 0) return "discarded";
  return result === NO_MATCH ? "failed" : "returned";
}

function getAttemptOutcome(result: number): DebugTracePath["outcome"] {
  if (result === MATCH) return "matched";
  const isVerb = result >= FIRST_VERB && result <= LAST_VERB;
  return result === NO_MATCH || isVerb ? "failed" : "halted";
}
