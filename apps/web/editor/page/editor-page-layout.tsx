/*
 * Puts the page of the current route into the common frame, between the navigation and the details
 * panel, and supplies the file insertion area to text editors through a context.
 */
import { Outlet } from "react-router";
import { DetailsPanel, PageLayout } from "../../frame/index.ts";
import { useAppSelector } from "../../state/index.ts";
import { FileInsertionArea } from "../files/index.ts";
import { PatternSuggestionsProvider } from "../suggestions/index.ts";
import { type EditorSurroundings, EditorSurroundingsContext } from "../text-editor/index.ts";
import { EditorNavigation } from "./editor-navigation.tsx";

/**
 * Made once outside the component, so that a render of the layout does not hand the context a new
 * value and render its consumers again.
 */
const surroundings: EditorSurroundings = { FileInsertionArea };

/** The frame of every editor. Another workspace gets a new page, which no work for the old one reaches. */
export function EditorPageLayout() {
  // Used as the key of the main element: a new id makes React unmount all within it, local state
  // included, while the sidebar and the details panel stay mounted.
  const routeLoadId = useAppSelector(({ regexEditor }) => regexEditor.routeLoadId);
  return (
    <EditorSurroundingsContext value={surroundings}>
      <PageLayout sidebar={<EditorNavigation />}>
        <main key={routeLoadId}>
          <PatternSuggestionsProvider>
            <Outlet />
          </PatternSuggestionsProvider>
        </main>
        <DetailsPanel />
      </PageLayout>
    </EditorSurroundingsContext>
  );
}
