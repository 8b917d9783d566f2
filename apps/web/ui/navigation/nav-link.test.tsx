/*
 * Renders links to static markup at given locations and looks for the attribute that marks the
 * current page.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { MemoryRouter } from "react-router";
import { expect, test, vi } from "vitest";
import { NavLink, type NavLinkProps } from "./nav-link.tsx";

vi.stubGlobal("location", new URL("svlb://editor/"));

// Query and hash count only when the link names them, a parent path doesn't match, and an explicit
// `current` beats the address. The last row stays false although both paths are "/".
test.each<[string, NavLinkProps, boolean]>([
  ["/r/abc?x=1#top", { to: "/r/abc" }, true],
  ["/r/abc?x=1", { to: "/r/abc?x=1" }, true],
  ["/r/abc?x=2", { to: "/r/abc?x=1" }, false],
  ["/r/abc", { to: "/r/abc#top" }, false],
  ["/r/abc", { to: "/r" }, false],
  ["/r/abc", { to: "/r/abc", current: false }, false],
  ["/", { to: "/r/abc", current: true }, true],
  ["/", { to: "/", absolute: true }, false],
])("at %s a link is current if it leads there: %j", (location, props, isCurrent) => {
  const markup = renderToStaticMarkup(
    <MemoryRouter initialEntries={[location]}>
      <NavLink {...props} />
    </MemoryRouter>,
  );
  expect(markup.includes('aria-current="page"')).toBe(isCurrent);
});
