/*
 * Renders links to static markup and checks which absolute addresses keep their `href`.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test, vi } from "vitest";
import { Link } from "./link.tsx";

// Addresses are resolved against this one and its scheme counts as the page's own, so
// `/static/notices.txt` becomes an `svlb:` address and passes.
vi.stubGlobal("location", new URL("svlb://editor/r/abc"));

test.each([
  ["https://example.org/a?b", true],
  ["http://example.org", true],
  ["mailto:someone@example.org", true],
  ["/static/notices.txt", true],
  ["svlb://editor/library", true],
  ["file:///etc/passwd", false],
  ["data:text/html,x", false],
  ["blob:svlb://editor/1", false],
  ["https://[", false],
  ["", false],
])("an absolute link to %s can be followed: %s", (to, isFollowed) => {
  const markup = renderToStaticMarkup(<Link absolute to={to} />);
  expect(markup.includes(`href="${to}"`)).toBe(isFollowed);
  // A refused link has no `href` at all, not even an altered one.
  expect(markup.includes("href")).toBe(isFollowed);
});

// The table above refuses this same address; `download` makes the difference.
test("a file that the page has made can be downloaded", () => {
  const link = <Link absolute download="a.txt" to="blob:svlb://editor/1" />;
  expect(renderToStaticMarkup(link)).toContain('href="blob:svlb://editor/1"');
});
