/*
 * Puts the navigation, the open editor, the details panel and the dialogs into one frame, with the
 * contexts they share around them. The router fills the Outlet with the editor of the current
 * mode. When routeLoadId changes, React discards the editor and the assistant's confirmation with
 * all their state, while the navigation, the details panel and the tool hosts stay mounted.
 */
import { Outlet } from "react-router";
import {
  AssistantConfirmDialog,
  AssistantLauncherProvider,
  SelectionAssistantPopover,
} from "../assistant/index.ts";
import { FileInsertionArea } from "../editor/files/index.ts";
import { PatternSuggestionsProvider } from "../editor/suggestions/index.ts";
import {
  type EditorSurroundings,
  EditorSurroundingsContext,
  ShownDocumentsProvider,
} from "../editor/text-editor/index.ts";
import { DetailsPanel, PageLayout, ToolHost } from "../frame/index.ts";
import { PublishDialog } from "../library/index.ts";
import { useAppSelector, useEditorRoute } from "../store/index.ts";
import { FlavorConversionProvider } from "../tools/index.ts";
import { EditorNavigation } from "./editor-navigation.tsx";
import { useEditorPageTitle } from "./editor-page-meta.ts";
import { toolSections } from "./editor-tools.ts";
import { SaveDialogs } from "./saving/save-dialogs.tsx";

/**
 * Made once, outside the component: a new object on each render would make everything that reads
 * this context render again.
 */
const surroundings: EditorSurroundings = { FileInsertionArea, SelectionAssistantPopover };

/** The frame of every editor. Another workspace gets a new page, which no work for the old one reaches. */
export function EditorPageLayout() {
  // Serves as a key below. Switching the mode keeps the editor's providers and their state as long
  // as this id stays the same.
  const routeLoadId = useAppSelector(({ regexEditor }) => regexEditor.routeLoadId);
  useEditorPageTitle(useEditorRoute().editorMode);
  return (
    <EditorSurroundingsContext value={surroundings}>
      <AssistantLauncherProvider>
        <PageLayout sidebar={<EditorNavigation />}>
          <main key={routeLoadId}>
            <PatternSuggestionsProvider>
              <ShownDocumentsProvider>
                <Outlet />
              </ShownDocumentsProvider>
            </PatternSuggestionsProvider>
          </main>
          <FlavorConversionProvider>
            <DetailsPanel />
          </FlavorConversionProvider>
          <SaveDialogs />
          {/* Not the key of the page beside it, which would then outlive its workspace. */}
          <AssistantConfirmDialog key={`confirmation-${routeLoadId}`} />
          <PublishDialog />
          {toolSections
            .flatMap(({ tools }) => tools)
            .map((tool) => (
              <ToolHost key={tool.capability} tool={tool} />
            ))}
        </PageLayout>
      </AssistantLauncherProvider>
    </EditorSurroundingsContext>
  );
}
