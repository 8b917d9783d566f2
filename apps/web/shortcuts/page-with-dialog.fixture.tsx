/*
 * Draws a page with shortcuts of its own and a dialog that binds another, so that tests can see
 * which handlers run while the dialog is open or closed. The handlers write the shortcut's name
 * and who bound it into one list, which is emptied as it is read.
 */
import { Copy } from "lucide-react";
import { useState } from "react";
import { drawPage } from "../frame/page-around.fixture.tsx";
import { settingsUpdated } from "../store/index.ts";
import { DialogRoot, IconButton, PortalDialogPopup } from "../ui/index.ts";
import { isModalLayerOpen, type Shortcut, ShortcutHint, shortcuts, useShortcuts } from "./index.ts";

/**
 * Belongs to the module and not to a drawn page, so entries stay until takeRan is called, also
 * across calls of openPageWithDialog.
 */
const ran: string[] = [];

/**
 * Draws nothing: it lets the hook be called from the place where it stands, inside the dialog's
 * popup or outside.
 */
function Binding({ of, who }: { of: Shortcut; who: string }) {
  useShortcuts(() => [{ shortcut: of, handler: () => ran.push(`${of.name} ${who}`) }], [of, who]);
  return null;
}

function PageWithDialog() {
  const [isOpen, setIsOpen] = useState(false);
  useShortcuts(() => [{ shortcut: shortcuts.showSettings, handler: () => setIsOpen(true) }], [], {
    mode: "global",
  });
  return (
    <>
      <textarea aria-label="Text" />
      <a href="/blank">Library</a>
      <IconButton disabled icon={Copy} tooltip="Copy" />
      <ShortcutHint shortcut={shortcuts.escape} />
      {[
        shortcuts.escape,
        shortcuts.leftArrow,
        shortcuts.formatRegex,
        shortcuts.runTextPipeline,
      ].map((shortcut) => (
        <Binding key={shortcut.name} of={shortcut} who="page" />
      ))}
      <DialogRoot open={isOpen} onOpenChange={setIsOpen}>
        <PortalDialogPopup title="Settings">
          <Binding of={shortcuts.renameTab} who="dialog" />
        </PortalDialogPopup>
      </DialogRoot>
    </>
  );
}

/** Draws a page whose dialog the settings' shortcut opens. */
export async function openPageWithDialog() {
  const { store } = await drawPage({ element: <PageWithDialog /> });
  return {
    /** What has run since the last call. */
    takeRan: () => ran.splice(0),
    isModalLayerOpen,
    disableShortcuts() {
      store.dispatch(settingsUpdated({ disableKeyboardShortcuts: true }));
    },
  };
}
