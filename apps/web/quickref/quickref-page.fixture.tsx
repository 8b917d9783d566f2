/*
 * Mounts the search button and the panel together in a drawn page, and hands back two functions
 * that work on its store. A test can so change the flavour and read the editor without the
 * editor's own controls.
 */
import { drawPage } from "../frame/page-around.fixture.tsx";
import { type RouteHandle, regexFlavorChanged } from "../store/index.ts";
import { QuickrefSearchToggle, QuickrefSection } from "./index.ts";

const handle: RouteHandle = {
  routeId: "regex",
  rightSidebar: "editor",
  editorMode: "match",
  editorRegexSource: "regex-editor",
};

function Section() {
  return (
    <section style={{ position: "relative", display: "grid", width: 400, height: 500 }}>
      <QuickrefSearchToggle />
      <QuickrefSection />
    </section>
  );
}

/** Shows the section of the quick reference in a page of the editor. */
export async function openQuickrefPage() {
  const { store } = await drawPage({ element: <Section />, handle });
  return {
    changeFlavor: (flavor: Parameters<typeof regexFlavorChanged>[0]) => {
      store.dispatch(regexFlavorChanged(flavor));
    },
    readEditor() {
      const { regex, flags, testStrings } = store.getState().regexEditor;
      // Reads the first test string, or undefined when there is none.
      return { regex, flags, testString: testStrings[0]?.value };
    },
  };
}
