/*
 * Wraps a page in the contexts that its components rely on. The store's provider has to be
 * outermost, since PageEnvironment selects settings from it and passes them on to the component
 * library as a single value. The licenses dialog stands beside the page's own content, within the
 * same providers.
 */
import { type ReactNode, useMemo } from "react";
import { Provider } from "react-redux";
import { LicensesDialog } from "../../dialogs/index.ts";
import { getDesktopRuntime, toastManager } from "../../page/index.ts";
import { ModalLayer, PLATFORM, useShortcutKeyHandler } from "../../shortcuts/index.ts";
import {
  type AppStore,
  selectKeyboardShortcutsDisabled,
  useAppSelector,
} from "../../store/index.ts";
import {
  ToastProvider,
  TooltipProvider,
  type UiEnvironment,
  UiEnvironmentProvider,
} from "../../ui/index.ts";

/**
 * Defined outside the component, so it stays the same function from one render to the next.
 */
function reloadPage(): void {
  void getDesktopRuntime().reload();
}

/** Hands the component library what it needs to know of the settings. */
function PageEnvironment({ children }: { children: ReactNode }) {
  // Each value is selected by itself, so changes to other settings do not draw this component
  // again.
  const shortcutsDisabled = useAppSelector(selectKeyboardShortcutsDisabled);
  const displayWhitespace = useAppSelector(({ settings }) => settings.displayWhitespace);
  const defaultTabBehavior = useAppSelector(({ settings }) => settings.defaultTabBehavior);
  const onShortcutKeyDown = useShortcutKeyHandler();
  // Keeps the same object until one of the four listed values changes; a new one on each render
  // would make every consumer of the context render again. The remaining members are constants of
  // their modules and need no listing.
  const environment = useMemo(
    (): UiEnvironment => ({
      platform: PLATFORM,
      shortcutsDisabled,
      displayWhitespace,
      defaultTabBehavior,
      onShortcutKeyDown,
      ModalLayer,
      reloadPage,
    }),
    [shortcutsDisabled, displayWhitespace, defaultTabBehavior, onShortcutKeyDown],
  );
  return <UiEnvironmentProvider value={environment}>{children}</UiEnvironmentProvider>;
}

/** What stands around the root element of either kind of page. */
export function RootProviders({ store, children }: { store: AppStore; children: ReactNode }) {
  return (
    <Provider store={store}>
      <PageEnvironment>
        <TooltipProvider>
          <ToastProvider manager={toastManager}>
            {children}
            <LicensesDialog />
          </ToastProvider>
        </TooltipProvider>
      </PageEnvironment>
    </Provider>
  );
}
