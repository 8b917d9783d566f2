/*
 * Checks what a crash report lets out: first the clean-up of texts alone, then a whole request,
 * with fetch replaced by a mock so that its URL, headers and body can be read back.
 */
import { homedir } from "node:os";
import { expect, onTestFinished, test, vi } from "vitest";
import { CrashReports, crashReports, withoutPrivateParts } from "./crash-reports.ts";

test.each([
  [
    "Invalid regular expression: /my\\/secret(/g: Unterminated group",
    "Invalid regular expression: …: Unterminated group",
  ],
  ["Unexpected token 's', \"secret\" is not valid JSON", "Unexpected token …, … is not valid JSON"],
  [`ENOENT, open ${homedir()}/notes`, "ENOENT, open ~/notes"],
  ["at f (http://tab-1.localhost/?regex=secret:1:2)", "at f (http://tab-1.localhost/:1:2)"],
])("%s is told as %s", (text, told) => {
  expect(withoutPrivateParts(text)).toBe(told);
});

test("a failure is sent once, to the address of the build alone", async () => {
  expect(crashReports).toBe(null);
  const send = vi.fn(async (_url: URL, _options: RequestInit) => new Response());
  vi.stubGlobal("fetch", send);
  onTestFinished(() => {
    vi.unstubAllGlobals();
  });
  const reports = new CrashReports("https://key@reports.example/7");
  const error = new Error("broken");
  reports.capture(error);
  // The same error object gives the same message and stack, so the body equals the one kept in
  // #sent and no second request starts.
  reports.capture(error);
  await reports.flush(1000);
  expect(send).toHaveBeenCalledOnce();
  const [url, { headers, body }] = send.mock.calls[0]!;
  // The constructor takes the user part out of the URL, so "key" is left in the authorization
  // header alone.
  expect(url.href).toBe("https://reports.example/7");
  expect(headers).toMatchObject({ authorization: "Bearer key" });
  expect(JSON.parse(String(body))).toMatchObject({ source: "shell", message: "broken" });
});
