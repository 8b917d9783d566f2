import { searchPanelOpen } from "@codemirror/search";
import { type Extension, Facet } from "@codemirror/state";
import { type EditorView, type Panel, showPanel } from "@codemirror/view";
import { lineEndingFacet } from "../line-endings/line-ending-state.ts";
import { createPortalPanel, type PanelOutlet } from "../panel-portal.ts";
import { EditorStatusBar } from "./editor-status-bar.tsx";
import { matchLookupFacet } from "./match-lookup.ts";

interface StatusBarHost {
  outlet: PanelOutlet;
  searchable: boolean;
}

const statusBarHost = Facet.define<StatusBarHost, StatusBarHost | undefined>({
  combine: ([host]) => host,
});

// One function for all: the editor keeps the panel for as long as it gets the same one.
function createStatusBar(view: EditorView): Panel {
  const host = view.state.facet(statusBarHost);
  return createPortalPanel(host?.outlet ?? (() => {}), {
    render: () => <EditorStatusBar view={view} searchable={host?.searchable ?? false} />,
    needsRender: ({ docChanged, selectionSet, startState, state }) =>
      docChanged ||
      selectionSet ||
      startState.facet(lineEndingFacet) !== state.facet(lineEndingFacet) ||
      (!state.selection.main.empty &&
        startState.facet(matchLookupFacet) !== state.facet(matchLookupFacet)) ||
      searchPanelOpen(startState) !== searchPanelOpen(state),
  });
}

/** The bar below the text that says where the cursor is and what is selected. */
export function statusBarPanel(outlet: PanelOutlet, searchable: boolean): Extension {
  return [statusBarHost.of({ outlet, searchable }), showPanel.of(createStatusBar)];
}
