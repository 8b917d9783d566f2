/*
 * Builds a small page around the notices and the marks of new features, for tests that run in a
 * browser. openPage mounts the store, the notices and a router with one route, waits for the first
 * view, and hands out showToast for calls from outside React. Two buttons share one id, so that a
 * click on either shows whether the mark ends on both.
 */
import { configureStore } from "@reduxjs/toolkit";
import { useEffect, useRef, useState } from "react";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { createMemoryRouter, RouterProvider } from "react-router";
import { appReducer, useDocumentTitle } from "../store/index.ts";
import { ToastProvider, ToastViewport } from "../ui/index.ts";
import {
  createToastOptions,
  firstView,
  type NewFeature,
  showToast,
  toastManager,
  useInitialViewReady,
  useNewFeatureIndicator,
  useToast,
} from "./index.ts";

function NewFeatureButton({ id, ttl }: { id: NewFeature; ttl?: number }) {
  const { isVisible, markSeen } = useNewFeatureIndicator({ id, ttl });
  return (
    <button type="button" onClick={markSeen}>
      {isVisible ? `New: ${id}` : id}
    </button>
  );
}

function Notice() {
  const { toast, updateToast, dismissToast } = useToast();
  const id = useRef("");
  const [closings, setClosings] = useState(0);
  useDocumentTitle({ title: `${closings} closed` });
  useEffect(() => {
    // Counts from the latest state, since this function is made once and may be called many draws
    // later.
    const onClose = () => setClosings((count) => count + 1);
    // The id goes into a ref: the buttons need it only on a click, so no new draw is due. useToast
    // keeps toast the same between draws, or every count of closings would open another notice.
    id.current = toast("Shown at once", { timeout: 0, onClose });
  }, [toast]);
  return (
    <>
      <button
        type="button"
        onClick={() => updateToast(id.current, createToastOptions("Changed", { type: "warning" }))}
      >
        Change
      </button>
      <button type="button" onClick={() => dismissToast(id.current)}>
        Take away
      </button>
    </>
  );
}

function Page() {
  // Reads the state of the router, so it must be called below RouterProvider, and the router must
  // be a data router such as createMemoryRouter makes.
  useInitialViewReady();
  return (
    <>
      <Notice />
      <NewFeatureButton id="whats-new" />
      <NewFeatureButton id="whats-new" />
      <NewFeatureButton id="export-matches" />
      <NewFeatureButton id="export-matches" ttl={Number.POSITIVE_INFINITY} />
      <ToastViewport />
    </>
  );
}

/** Draws a page that uses the services of components; resolves when its first view is ready. */
export async function openPage() {
  // The provider gets the very manager that showToast adds to; with another one, notices from
  // outside components would not reach the ToastViewport.
  createRoot(document.body.appendChild(document.createElement("div"))).render(
    <Provider store={configureStore({ reducer: appReducer })}>
      <ToastProvider manager={toastManager}>
        <RouterProvider router={createMemoryRouter([{ path: "/", Component: Page }])} />
      </ToastProvider>
    </Provider>,
  );
  await firstView;
  return { showToast };
}
