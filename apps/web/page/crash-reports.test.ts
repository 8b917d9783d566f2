/*
 * Checks which rejection reasons become a report and with what message, then what an engine
 * failure sends through a stubbed shell.
 */
import { expect, test, vi } from "vitest";
import { createCrashReport, reportEngineFailure } from "./crash-reports.ts";

/**
 * The stack is set by hand because its place decides: with `<anonymous>`, "broken" is dropped
 * while "Unknown flag x" passes as one of the application's own messages.
 */
const createError = (message: string, place: string) =>
  Object.assign(new Error(message), { stack: `Error: ${message}\n    at run (${place})` });

// Strings, numbers and records get an error made inside `toError`, whose own stack names a file,
// so they pass the place check.
test.each([
  [createError("broken", "http://tab-1.localhost/static/index.js:1:20"), "broken"],
  [createError("broken", "<anonymous>"), null],
  [createError("Unknown flag x", "<anonymous>"), "Unknown flag x"],
  [" offline ", "offline"],
  [42, "Unhandled promise rejection: 42"],
  [{ status: 500, message: "refused" }, "refused"],
  [{ status: 500 }, "Unhandled promise rejection"],
  [{}, null],
  ["", null],
  [undefined, null],
])("of %o the report says %j", (reason, message) => {
  expect(createCrashReport(reason)?.message ?? null).toBe(message);
});

test("of an engine's failure only the code is reported, never words that may quote a pattern", () => {
  const messages: string[] = [];
  const reportCrash = ({ message }: { message: string }) => messages.push(message);
  vi.stubGlobal("window", { desktopRuntime: { reportCrash } });
  reportEngineFailure("match", -99);
  reportEngineFailure("subst", "UNKNOWN_ERROR");
  // Lower case, spaces and a parenthesis fail the test for a code, so nothing is sent; numbers
  // skip that test.
  reportEngineFailure("match", "missing ) in (secret");
  vi.unstubAllGlobals();
  expect(messages).toEqual(["Unknown match error: -99", "Unknown subst error: UNKNOWN_ERROR"]);
});
