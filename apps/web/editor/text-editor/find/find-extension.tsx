import { getSearchQuery, search } from "@codemirror/search";
import type { EditorState, Extension } from "@codemirror/state";
import { type EditorView, keymap, type Panel, ViewPlugin } from "@codemirror/view";
import { createPortalPanel, type PanelOutlet } from "../panel-portal.ts";
import { createFindKeymap } from "./find-keys.ts";
import { FindPanel } from "./find-panel.tsx";
import { FoundPlaces } from "./found-places.ts";
import { shownPlaces } from "./go-to-place.ts";

/** Makes the find commands of the window's menus reach the editor for as long as it is there. */
const desktopSearchRegistration = ViewPlugin.define((view) => ({
  destroy: window.desktopEditor?.registerSearchEditor(view),
}));

function createFindPanel(view: EditorView, outlet: PanelOutlet): Panel {
  let query = getSearchQuery(view.state);
  const found = new FoundPlaces();
  let isShownComplete = false;
  async function find(state: EditorState) {
    found.find(state, query);
    // An update that changes nothing has the panel drawn once more.
    if (!found.isComplete && (await found.whenComplete)) view.dispatch({});
  }
  void find(view.state);
  shownPlaces.set(view, found);
  return createPortalPanel(outlet, {
    render() {
      isShownComplete = found.isComplete;
      return <FindPanel view={view} query={query} found={found} />;
    },
    needsRender({ state, docChanged, selectionSet }) {
      const next = getSearchQuery(state);
      const isOutdated = docChanged || !next.eq(query);
      if (isOutdated) {
        query = next;
        void find(state);
      }
      return isOutdated || selectionSet || found.isComplete !== isShownComplete;
    },
    destroy: () => shownPlaces.delete(view),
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
