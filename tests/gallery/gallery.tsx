/*
 * Renders the specimens of the component library into the page's root element, in three columns,
 * for a given theme, colour set and tab behaviour. The theme and colours go to the document
 * element as data attributes, while the tab behaviour travels through the UI environment that
 * wraps the specimens. The same environment hands the components ModalLayer, through which an open
 * dialog marks the document.
 */
import { type ReactNode, useEffect } from "react";
import { createRoot } from "react-dom/client";
import { createMemoryRouter, RouterProvider } from "react-router";
import {
  ToastProvider,
  ToastViewport,
  TooltipProvider,
  type UiEnvironment,
  UiEnvironmentProvider,
  useUiEnvironment,
} from "../../apps/web/ui/index.ts";
import "../../apps/web/ui/styles/index.css";
import styles from "./gallery.module.css";
import { ButtonSpecimens } from "./specimens/buttons.tsx";
import { DialogSpecimens } from "./specimens/dialogs.tsx";
import { FeatureSpecimens } from "./specimens/features.tsx";
import { FormSpecimens } from "./specimens/forms.tsx";
import { ListSpecimens } from "./specimens/lists.tsx";
import { MenuSpecimens } from "./specimens/menus.tsx";
import { NoticeSpecimens } from "./specimens/notices.tsx";
import { TextSpecimens } from "./specimens/texts.tsx";

/**
 * Taking defaultTabBehavior from UiEnvironment keeps its type in step with the library. The theme
 * and the colours are plain strings, and nothing here checks them.
 */
interface GalleryOptions extends Pick<UiEnvironment, "defaultTabBehavior"> {
  theme: string;
  colors: string;
}

/** Says on the document that a dialog is open, as pages do to their surroundings. */
function ModalLayer({ children }: { children: ReactNode }) {
  // The empty dependency list ties the mark to the layer's life: it is set once after mounting and
  // deleted on unmounting.
  useEffect(() => {
    document.documentElement.dataset.modal = "";
    return () => {
      delete document.documentElement.dataset.modal;
    };
  }, []);
  return children;
}

function Gallery({ settings }: { settings: Partial<UiEnvironment> }) {
  // The order of the spreads matters: the settings come last, so they win over the surrounding
  // environment and over ModalLayer. A key that is present but undefined would win as well.
  return (
    <UiEnvironmentProvider value={{ ...useUiEnvironment(), ModalLayer, ...settings }}>
      <TooltipProvider>
        <ToastProvider>
          <main className={styles.sheet}>
            <div className={styles.column}>
              <ButtonSpecimens />
              <FormSpecimens />
              <FeatureSpecimens />
            </div>
            <div className={styles.column}>
              <TextSpecimens />
              <MenuSpecimens />
              <DialogSpecimens />
            </div>
            <div className={styles.column}>
              <ListSpecimens />
              <NoticeSpecimens />
            </div>
          </main>
          <ToastViewport />
        </ToastProvider>
      </TooltipProvider>
    </UiEnvironmentProvider>
  );
}

/** Draws every component of the library in its states. */
export function showGallery({ theme, colors, defaultTabBehavior }: GalleryOptions) {
  // Dataset names turn into hyphenated attributes, so colors "neon" sets data-regex-colors and
  // data-match-colors to "neon". This happens before rendering, so the first drawing already has
  // the right colours.
  Object.assign(document.documentElement.dataset, {
    theme,
    regexColors: colors,
    matchColors: colors,
  });
  const gallery = <Gallery settings={{ defaultTabBehavior }} />;
  // The path "*" matches any address, so following a specimen's link to /elsewhere draws the
  // gallery again. A memory router keeps that address to itself and leaves the browser's alone.
  const router = createMemoryRouter([{ path: "*", element: gallery }]);
  createRoot(document.getElementById("root")!).render(<RouterProvider router={router} />);
}
