import { configureStore } from "@reduxjs/toolkit";
import { Copy } from "lucide-react";
import { type ReactNode, useState } from "react";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { appReducer, settingsUpdated } from "../store/index.ts";
import {
  DialogRoot,
  IconButton,
  PortalDialogPopup,
  UiEnvironmentProvider,
  useUiEnvironment,
} from "../ui/index.ts";
import {
  GlobalShortcutListener,
  isModalLayerOpen,
  ModalLayer,
  type Shortcut,
  ShortcutHint,
  shortcuts,
  useShortcutKeyHandler,
  useShortcuts,
} from "./index.ts";

const ran: string[] = [];

function Binding({ of, who }: { of: Shortcut; who: string }) {
  useShortcuts(() => [{ shortcut: of, handler: () => ran.push(`${of.name} ${who}`) }], [of, who]);
  return null;
}

function Environment({ children }: { children: ReactNode }) {
  const onShortcutKeyDown = useShortcutKeyHandler();
  const environment = { ...useUiEnvironment(), onShortcutKeyDown, ModalLayer };
  return <UiEnvironmentProvider value={environment}>{children}</UiEnvironmentProvider>;
}

function PageWithDialog() {
  const [isOpen, setIsOpen] = useState(false);
  useShortcuts(() => [{ shortcut: shortcuts.showSettings, handler: () => setIsOpen(true) }], [], {
    mode: "global",
  });
  return (
    <>
      <textarea aria-label="Text" />
      <IconButton disabled icon={Copy} tooltip="Copy" />
      <ShortcutHint shortcut={shortcuts.escape} />
      {[shortcuts.escape, shortcuts.leftArrow, shortcuts.formatRegex].map((shortcut) => (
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
export function openPageWithDialog() {
  const store = configureStore({ reducer: appReducer });
  createRoot(document.body.appendChild(document.createElement("div"))).render(
    <Provider store={store}>
      <Environment>
        <GlobalShortcutListener />
        <PageWithDialog />
      </Environment>
    </Provider>,
  );
  return {
    /** What has run since the last call. */
    takeRan: () => ran.splice(0),
    isModalLayerOpen,
    disableShortcuts() {
      store.dispatch(settingsUpdated({ disableKeyboardShortcuts: true }));
    },
  };
}
