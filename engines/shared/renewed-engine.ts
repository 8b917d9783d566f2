import { EngineError } from "@sievelab/worker-client";
import type {
  Engine,
  MatchFindings,
  MatchPayload,
  MatchWorkerOptions,
  Substitution,
  SubstPayload,
  SubstWorkerOptions,
} from "../engine.ts";
import { isOutOfMemoryError } from "../engine-error-codes.ts";

/** The runs of an engine, which keeps its module and what was handed to that in a state. */
interface Runs<State> {
  match(state: State, payload: MatchPayload, options: MatchWorkerOptions): MatchFindings;
  substitute(state: State, payload: SubstPayload, options: SubstWorkerOptions): Substitution;
}

/** When a state is given up, and what that tells. */
export interface Renewal {
  /** Memory grows but never shrinks: a module that a run leaves with more than this is given up. */
  mostKeptBytes: number;
  /** Says why a run broke off in the middle, or nothing, where the error speaks for itself. */
  explain(error: unknown): string | undefined;
}

/** Says that a pattern led the engine into more nested calls than its stack holds. */
export const STACK_EXHAUSTED = "The regex engine ran out of stack space.";

const usualRenewal: Renewal = {
  mostKeptBytes: 256 * 1024 * 1024,
  explain: (error) => (isStackOverflow(error) ? STACK_EXHAUSTED : undefined),
};

/**
 * Makes an engine that starts its module anew where the last one cannot be used again: a trap in the
 * middle of a call leaves its memory in no known state.
 */
export function createRenewedEngine<State extends { module: { memory: WebAssembly.Memory } }>(
  start: () => State,
  { match, substitute }: Runs<State>,
  { mostKeptBytes, explain } = usualRenewal,
): Engine & { readonly module: State["module"] } {
  // At once, since a run's time is taken from it.
  let kept: State | undefined = start();

  function run<Result>(work: (state: State) => Result): Result {
    const state = kept ?? start();
    kept = undefined;
    try {
      const result = work(state);
      kept = state;
      return result;
    } catch (error) {
      if (!(error instanceof EngineError)) {
        const reason = explain(error);
        throw reason === undefined ? error : new EngineError(reason);
      }
      // After an answer of its own an engine goes on as before, unless it had no room to tidy up.
      if (!isOutOfMemoryError(error.value)) kept = state;
      throw error;
    } finally {
      if (state.module.memory.buffer.byteLength > mostKeptBytes) kept = undefined;
    }
  }

  return {
    /** The one that the next run will use. */
    get module() {
      kept ??= start();
      return kept.module;
    },
    match: (payload, options) => run((state) => match(state, payload, options)),
    substitute: (payload, options) => run((state) => substitute(state, payload, options)),
  };
}

/**
 * A module has two stacks: the host's, and one for its own data at the start of its memory, below which
 * there is nothing to write to.
 */
function isStackOverflow(error: unknown): boolean {
  return (
    (error instanceof RangeError && /call stack/.test(error.message)) ||
    (error instanceof WebAssembly.RuntimeError && /out of bounds/.test(error.message))
  );
}
