import { getSearchQuery, search } from "@codemirror/search";
import type { Extension } from "@codemirror/state";
import { type EditorView, keymap, type Panel, ViewPlugin } from "@codemirror/view";
import { createPortalPanel, type PanelOutlet } from "../panel-portal.ts";
import { createFindKeymap } from "./find-keys.ts";
import { FindPanel } from "./find-panel.tsx";
import { FoundPlaces } from "./found-places.ts";

/** Makes the find commands of the window's menus reach the editor for as long as it is there. */
const desktopSearchRegistration = ViewPlugin.define((view) => ({
  destroy: window.desktopEditor?.registerSearchEditor(view),
}));

function createFindPanel(view: EditorView, outlet: PanelOutlet): Panel {
  let query = getSearchQuery(view.state);
  const found = new FoundPlaces();
  found.find(view.state, query);
  return createPortalPanel(outlet, {
    render: () => (
      <FindPanel
        view={view}
        query={query}
        currentMatch={found.getNumber(view.state.selection.main)}
        totalMatches={found.count}
      />
    ),
    needsRender({ state, docChanged, selectionSet }) {
      const next = getSearchQuery(state);
      const isOutdated = docChanged || !next.eq(query);
      if (isOutdated) {
        query = next;
        found.find(state, query);
      }
      return isOutdated || selectionSet;
    },
  });
}

/** Finding in an editor: by its keys, its panel and the menus of the window. */
export function findExtension(outlet: PanelOutlet): Extension {
  return [
    desktopSearchRegistration,
    search({ literal: true, createPanel: (view) => createFindPanel(view, outlet) }),
    keymap.of(createFindKeymap()),
  ];
}
