interface Chord {
  key: string;
  shiftKey: boolean;
  metaKey?: true;
  ctrlKey?: true;
}

type MenuCommand = "saveWorkspace" | "updateWorkspace" | "toggleLeftSidebar" | "toggleRightSidebar";

/** A shortcut that belongs to the native menus; pages leave its keys to them. */
export interface MenuShortcut {
  name: MenuCommand;
  /** The keys on macOS. */
  osx: Chord;
  /** The keys on every other system. */
  fallback: Chord;
  /** The same keys as the menus write them. */
  accelerator: string;
  /** Works inside text inputs too. */
  overrideInput: true;
}

function menuShortcut(name: MenuCommand, key: string, shiftKey = false): MenuShortcut {
  return {
    name,
    osx: { key, metaKey: true, shiftKey },
    fallback: { key, ctrlKey: true, shiftKey },
    accelerator: `CmdOrCtrl+${shiftKey ? "Shift+" : ""}${key.toUpperCase()}`,
    overrideInput: true,
  };
}

/** Saves where the workspace was saved last. */
export const SAVE_WORKSPACE = menuShortcut("saveWorkspace", "s");
export const UPDATE_WORKSPACE = menuShortcut("updateWorkspace", "s", true);
/** Opens and closes the panels beside the editor. */
export const TOGGLE_SIDEBAR = {
  left: menuShortcut("toggleLeftSidebar", "b"),
  right: menuShortcut("toggleRightSidebar", "b", true),
};
