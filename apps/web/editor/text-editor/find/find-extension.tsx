import { getSearchQuery, search } from "@codemirror/search";
import { type Extension, Facet } from "@codemirror/state";
import { type EditorView, keymap, type Panel, ViewPlugin } from "@codemirror/view";
import { createPortalPanel, type PanelOutlet } from "../panel-portal.ts";
import { createFindKeymap } from "./find-keys.ts";
import { findAllMatches, getCurrentMatch } from "./find-matches.ts";
import { FindPanel } from "./find-panel.tsx";

/** Makes an editor known to whoever sends it find commands, until the result is called. */
export type SearchEditorRegistry = (view: EditorView) => () => void;

const searchEditorRegistry = Facet.define<SearchEditorRegistry, SearchEditorRegistry | undefined>({
  combine: ([register]) => register,
});

// One definition for all: when the options change, the registration of an editor lasts.
const desktopSearchRegistration = ViewPlugin.define((view) => ({
  destroy: view.state.facet(searchEditorRegistry)?.(view),
}));

function createFindPanel(view: EditorView, outlet: PanelOutlet): Panel {
  let query = getSearchQuery(view.state);
  let found = findAllMatches(view.state, query);
  return createPortalPanel(outlet, {
    render: () => (
      <FindPanel
        view={view}
        query={query}
        currentMatch={getCurrentMatch(found, view.state.selection.main)}
        totalMatches={found.length}
      />
    ),
    needsRender({ state, docChanged, selectionSet }) {
      const next = getSearchQuery(state);
      const isOutdated = docChanged || !next.eq(query);
      if (isOutdated) {
        query = next;
        found = findAllMatches(state, query);
      }
      return isOutdated || selectionSet;
    },
  });
}

/** Finding in an editor: its keys, its panel, and the find commands of the window's menu. */
export function findExtension(outlet: PanelOutlet, register?: SearchEditorRegistry): Extension {
  return [
    register ? searchEditorRegistry.of(register) : [],
    desktopSearchRegistration,
    search({ literal: true, createPanel: (view) => createFindPanel(view, outlet) }),
    keymap.of(createFindKeymap()),
  ];
}
