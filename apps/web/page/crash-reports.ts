import type { CrashReport } from "@sievelab/schemas";
import { isRecord } from "@sievelab/shared";
import { appEvents } from "./app-events.ts";
import { getDesktopRuntime } from "./desktop-runtime.ts";

/** The application's own words for what must not happen: worth a report wherever they come from. */
const OWN_FAILURES =
  /^(Unknown (location|match error:|subst error:|token error|flag)|Unable to explain)/;

/** Makes an error of whatever a promise was rejected with; null for nothing at all. */
function toError(reason: unknown): Error | null {
  if (reason instanceof Error) return reason;
  if (typeof reason === "string") return reason.trim() ? new Error(reason.trim()) : null;
  if (reason === null || reason === undefined) return null;
  if (!isRecord(reason)) return new Error(`Unhandled promise rejection: ${String(reason)}`);
  if (Object.keys(reason).length === 0) return null;
  const { message } = reason;
  const isText = typeof message === "string" && message.trim() !== "";
  return new Error(isText ? message : "Unhandled promise rejection");
}

/** Matches a line of a stack that names a file; errors without one come from outside the page. */
const PLACE = /^(?!.*(?:<anonymous>|\[native code\])).*:\d+:\d+\)?$/m;

/** Makes the report of a failure; null when it says nothing that could help. */
export function createCrashReport(reason: unknown): CrashReport | null {
  const error = toError(reason);
  if (!error) return null;
  const { message, stack = "" } = error;
  return PLACE.test(stack) || OWN_FAILURES.test(message) ? { message, stack } : null;
}

/** Tells the makers of a failure, if this build does so; the shell takes out what is private. */
export function reportCrash(reason: unknown): void {
  // What was typed last goes into the store, and so into the draft, before anything else breaks.
  appEvents.emit("flush:state");
  sendReport(reason);
}

function sendReport(reason: unknown): void {
  const report = createCrashReport(reason);
  if (report) getDesktopRuntime().reportCrash(report);
}

/** Reports that an engine failed in a way that the application doesn't know. */
export function reportEngineFailure(run: "match" | "subst", error: string | number): void {
  // An engine's own words may quote the pattern: only a code leaves.
  if (typeof error === "string" && !/^[A-Z_]+$/.test(error)) return;
  sendReport(new Error(`Unknown ${run} error: ${error}`));
}

/** Reports what nobody catches. */
export function installErrorHandlers(): void {
  window.addEventListener("error", ({ error }) => reportCrash(error));
  window.addEventListener("unhandledrejection", ({ reason }) => reportCrash(reason));
}
