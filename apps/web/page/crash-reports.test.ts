import { expect, test } from "vitest";
import { createCrashReport } from "./crash-reports.ts";

const createError = (message: string, place: string) =>
  Object.assign(new Error(message), { stack: `Error: ${message}\n    at run (${place})` });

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
