/*
 * Draws a small list page with a child route to try the full-screen layer on. The child has no
 * element, so its entry appears only through FullscreenRoute, which reads the route's handle.
 * Entry writes the layer's state out as text that a test can wait for, and the returned functions
 * steer and inspect the page from outside.
 */
import { Outlet } from "react-router";
import { drawPage } from "../frame/page-around.fixture.tsx";
import { getActiveShortcutBindings, shortcuts, useShortcuts } from "../shortcuts/index.ts";
import type { RouteHandle } from "../store/index.ts";
import { useFullscreenContext } from "./fullscreen-context.ts";
import { FullscreenRoute } from "./index.ts";

function Entry({ id }: { id: string | undefined }) {
  const { isOpen, location } = useFullscreenContext();
  return <p>{`Entry ${id} at ${location.pathname}, ${isOpen ? "open" : "closing"}`}</p>;
}

function Page() {
  // This one binding makes the count telling: 1 while the page's shortcuts are active, 0 while a
  // layer shuts them out.
  useShortcuts(() => [{ shortcut: shortcuts.renameTab, handler() {} }], []);
  return (
    <>
      <h1>Library</h1>
      <Outlet />
      <FullscreenRoute />
    </>
  );
}

const handle: RouteHandle = {
  fullscreen: {
    title: "An entry",
    headerActions: <button type="button">Open</button>,
    preserveLocation: true,
    getElement: ({ id }) => <Entry id={id} />,
  },
};

/** Draws a list whose entries open over it. */
export async function openPageWithLayer() {
  const { router } = await drawPage({
    routes: [
      {
        Component: Page,
        children: [{ path: "library", children: [{ path: ":id", element: null, handle }] }],
      },
    ],
    address: "/library?search=date#top",
  });
  return {
    navigate: (path: string) => router.navigate(path),
    getPath() {
      const { pathname, search, hash } = router.state.location;
      return pathname + search + hash;
    },
    countShortcuts: () => getActiveShortcutBindings().length,
  };
}
