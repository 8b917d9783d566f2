/*
 * Checks that a link stays as it is for a foreign upstream, but becomes a link of the program's
 * own scheme for a local one.
 */
import { afterEach, expect, test, vi } from "vitest";
import { protectLink } from "./desktop-runtime.ts";

afterEach(() => void vi.unstubAllGlobals());

const path = "/substitution?regex=%26&testString=my%20secret";

test("texts stay out of links to an address at which other users of the computer can listen", () => {
  const protect = (upstream: string) => {
    vi.stubGlobal("window", { desktopRuntime: { bootstrap: { upstream } } });
    return protectLink(upstream + path);
  };
  expect(protect("https://regex.example.org")).toBe(`https://regex.example.org${path}`);
  const link = new URL(protect("http://127.0.0.1:47474"));
  // `searchParams` undoes one level of encoding, so the path returns with its own `%26` and `%20`
  // intact.
  expect([link.protocol, link.host, link.searchParams.get("url")]).toEqual([
    "sievelab:",
    "open",
    path,
  ]);
});
