import { configureStore } from "@reduxjs/toolkit";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { createMemoryRouter, Outlet, RouterProvider } from "react-router";
import "../ui/styles/index.css";
import { getActiveShortcutBindings, shortcuts, useShortcuts } from "../shortcuts/index.ts";
import { appReducer, type RouteHandle } from "../store/index.ts";
import { useFullscreenContext } from "./fullscreen-context.ts";
import { FullscreenRoute } from "./index.ts";

function Entry({ id }: { id: string | undefined }) {
  const { isOpen, location } = useFullscreenContext();
  return <p>{`Entry ${id} at ${location.pathname}, ${isOpen ? "open" : "closing"}`}</p>;
}

function Page() {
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
export function openPageWithLayer() {
  const router = createMemoryRouter(
    [
      {
        Component: Page,
        children: [{ path: "library", children: [{ path: ":id", element: null, handle }] }],
      },
    ],
    { initialEntries: ["/library?search=date#top"] },
  );
  createRoot(document.body.appendChild(document.createElement("div"))).render(
    <Provider store={configureStore({ reducer: appReducer })}>
      <RouterProvider router={router} />
    </Provider>,
  );
  return {
    navigate: (path: string) => router.navigate(path),
    getPath() {
      const { pathname, search, hash } = router.state.location;
      return pathname + search + hash;
    },
    countShortcuts: () => getActiveShortcutBindings().length,
  };
}
