import { drawPage } from "../frame/page-around.fixture.tsx";
import { GlobalDialogs, LicensesDialog } from "./index.ts";

/** Draws a page that holds the dialogs. Gives its store, and counts how often it is loaded again. */
export async function openDialogsPage() {
  const page = { reloads: 0 };
  Object.assign(window, {
    desktopRuntime: {
      bootstrap: { upstream: "https://example.org" },
      async reload() {
        page.reloads += 1;
      },
      async openChromiumCredits() {
        throw new Error("There are no credits here.");
      },
    },
  });
  const dialogs = (
    <>
      <main>
        <input aria-label="A field of the page" />
      </main>
      <GlobalDialogs />
      <LicensesDialog />
    </>
  );
  const { store } = await drawPage({ element: dialogs });
  return Object.assign(page, { store });
}
