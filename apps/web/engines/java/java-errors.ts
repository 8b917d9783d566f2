import { EngineError, type EngineErrorValue, getErrorMessage } from "@sievelab/worker-client";
import { EngineErrorCode } from "../engine-errors.ts";

/** How hosts say that the call stack is exhausted, in lower case. */
const STACK_EXHAUSTED = new Set([
  "out of stack space",
  "too much recursion",
  "maximum call stack size exceeded",
]);

/** The answer for an error that the engine threw, and did not report as the pattern's fault. */
export function classifyJavaError(error: unknown): EngineErrorValue {
  const message = getErrorMessage(error, "Unknown internal Java matcher error");
  const plain = message
    .toLowerCase()
    .trim()
    .replace(/\s+/g, " ")
    .replace(/[^a-z ]/, "");
  return STACK_EXHAUSTED.has(plain) ? EngineErrorCode.JAVA_STACK_ERROR : message;
}

/** What the engine found wrong with a pattern, in Java's own form. */
export function patternError(message: string, index: number): EngineError {
  return new EngineError(`${message} near index ${index}`);
}
