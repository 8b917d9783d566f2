/*
 * Shows dialogs that are opened in three ways: by the component's own state, by handles that live
 * outside it, and by a trigger whose popup is loaded on demand. The state holds one name or null,
 * so at most one of the dialogs it drives is open at a time. A handle lets a button open a popup
 * that is rendered elsewhere in the tree, and the settings handle is imported, so other parts of
 * the page can open that dialog too.
 */
import { Dialog } from "@base-ui/react/dialog";
import { Drawer } from "@base-ui/react/drawer";
import { useState } from "react";
import { settingsDialogHandle } from "../../../apps/web/connections/index.ts";
import {
  AlertDialogRoot,
  Backdrop,
  Button,
  Checkbox,
  DialogBody,
  DialogFooter,
  DialogRoot,
  LazyDialog,
  MessageDialogPopup,
  PortalConfirmDialogPopup,
  PortalDialogPopup,
  TextInput,
} from "../../../apps/web/ui/index.ts";
import styles from "../gallery.module.css";
import { Row, Specimen } from "../specimen.tsx";

/**
 * Names the dialogs driven by state. The drawer, the fetched dialog and the settings dialog are
 * opened through handles and need no name here.
 */
type DialogName = "confirm" | "rename" | "message" | "fullscreen" | "busy";

/**
 * Has no root of its own and relies on the DialogRoot around it to decide when it is open. The
 * field keeps its own text, starting with 15 characters against a limit of 120.
 */
function RenamePopup() {
  return (
    <PortalDialogPopup title="Rename gateway.log" size="small">
      <DialogBody>
        <TextInput
          aria-label="Name"
          defaultValue="gateway, Monday"
          maxLength={120}
          showLengthCounter
        />
      </DialogBody>
      <DialogFooter showCloseButton leading="The file keeps its name.">
        <Button color="primary" text="Save" />
      </DialogFooter>
    </PortalDialogPopup>
  );
}

/**
 * Made once at module level, so that the button and the root meet on the same handle in every
 * render. A handle made inside the component would be a new one each time.
 */
const drawerHandle = Drawer.createHandle();
/**
 * The payload has the shape of the loaded popup's props: the button "Fetched for you…" sends the
 * name "you", while the trigger's own popupProps say "everyone".
 */
const fetchedDialogHandle = Dialog.createHandle<{ name?: string }>();

/**
 * Counts over the life of the module, not of the component, so the failure returns after a page
 * reload but not after a remount.
 */
let loads = 0;

/** Fails at first, as on a line that drops. */
async function loadFlakyPopup() {
  // Raised before the check, or every call would fail: the first call makes it 1 and rejects, the
  // second makes it 2 and delivers the popup.
  loads += 1;
  if (loads === 1) throw new Error("The line dropped");
  // Resolves to a component, not to an element, so props can still be given to it. The default
  // "nobody" applies when the name is left out.
  return ({ name = "nobody" }: { name?: string }) => (
    <MessageDialogPopup title="Fetched">Opened for {name}</MessageDialogPopup>
  );
}

export function DialogSpecimens() {
  const [shown, setShown] = useState<DialogName | null>(null);
  // While shown is "rename", rootProps("rename") gives open as true and every other name gives
  // false. Closing sets null, so no earlier dialog comes back.
  const rootProps = (name: DialogName) => ({
    open: shown === name,
    onOpenChange: (isOpen: boolean) => setShown(isOpen ? name : null),
  });
  // The settings root near the end draws what is opened through the shared handle: the payload
  // "defaultFlavor" reads "Opened on defaultFlavor", and a missing one reads "nothing". The drawer
  // is opened with null because the button that opens it is not one of its registered triggers.
  return (
    <Specimen title="Dialogs">
      <Row>
        <Button text="Delete…" onClick={() => setShown("confirm")} />
        <Button text="Rename…" onClick={() => setShown("rename")} />
        <Button text="Message…" onClick={() => setShown("message")} />
        <Button text="Full screen…" onClick={() => setShown("fullscreen")} />
        <Button text="Busy…" onClick={() => setShown("busy")} />
        <Button text="Drawer…" onClick={() => drawerHandle.open(null)} />
        <Button
          text="Fetched for you…"
          onClick={() => fetchedDialogHandle.openWithPayload({ name: "you" })}
        />
        <LazyDialog
          handle={fetchedDialogHandle}
          loadPopup={loadFlakyPopup}
          popupProps={{ name: "everyone" }}
          trigger={<Button text="Fetched…" />}
        />
      </Row>

      <AlertDialogRoot {...rootProps("confirm")}>
        <PortalConfirmDialogPopup
          title="Delete gateway.log?"
          confirmText="Delete test string"
          isDanger
          closeOnConfirm
          onConfirmClick={() => {}}
        >
          <p>Are you sure you want to delete this test string?</p>
          <Checkbox>Don’t ask again</Checkbox>
        </PortalConfirmDialogPopup>
      </AlertDialogRoot>
      <DialogRoot {...rootProps("rename")}>
        <RenamePopup />
      </DialogRoot>
      <DialogRoot {...rootProps("message")}>
        <MessageDialogPopup title="Nothing to export" action={<Button text="Learn more" />}>
          The pattern has found no match yet.
        </MessageDialogPopup>
      </DialogRoot>
      <DialogRoot {...rootProps("fullscreen")}>
        <PortalDialogPopup title="Benchmark" presentation="fullscreen">
          <DialogBody>Ten flavors, one pattern.</DialogBody>
          <DialogFooter showCloseButton />
        </PortalDialogPopup>
      </DialogRoot>
      <DialogRoot {...rootProps("busy")} isBusy>
        <PortalConfirmDialogPopup
          title="Publish this regex?"
          confirmText="Publish"
          isLoading
          onConfirmClick={() => {}}
        >
          This takes a moment.
        </PortalConfirmDialogPopup>
      </DialogRoot>
      <DialogRoot handle={settingsDialogHandle}>
        {({ payload }) => (
          <MessageDialogPopup title="Settings">Opened on {payload ?? "nothing"}</MessageDialogPopup>
        )}
      </DialogRoot>
      <Drawer.Root handle={drawerHandle} swipeDirection="left">
        <Drawer.Portal>
          <Backdrop />
          <Drawer.Viewport>
            <Drawer.Popup className={styles.drawer}>
              <Drawer.Title>Navigation</Drawer.Title>
            </Drawer.Popup>
          </Drawer.Viewport>
        </Drawer.Portal>
      </Drawer.Root>
    </Specimen>
  );
}
