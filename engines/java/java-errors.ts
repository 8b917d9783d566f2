import { EngineError, getErrorMessage } from "@sievelab/worker-client";
import { EngineErrorCode } from "../engine-error-codes.ts";

/** How hosts say that the call stack is exhausted, in lower case. */
const STACK_EXHAUSTED = new Set([
  "out of stack space",
  "too much recursion",
  "maximum call stack size exceeded",
]);

/** Runs a piece of work, and has a code for an exhausted call stack. */
export function withStackErrors<Result>(work: () => Result): Result {
  try {
    return work();
  } catch (error) {
    const plain = getErrorMessage(error)
      .toLowerCase()
      .trim()
      .replace(/\s+/g, " ")
      .replace(/[^a-z ]/, "");
    throw STACK_EXHAUSTED.has(plain) ? new EngineError(EngineErrorCode.JAVA_STACK_ERROR) : error;
  }
}

/** What the engine found wrong with a pattern, in Java's own form. */
export function patternError(message: string, index: number): EngineError {
  return new EngineError(`${message} near index ${index}`);
}
