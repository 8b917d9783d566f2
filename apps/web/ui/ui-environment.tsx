import {
  type ComponentType,
  createContext,
  Fragment,
  type KeyboardEvent,
  type ReactNode,
  useContext,
} from "react";

/*
 * What one closes is gone at once. While it still faded out, it would keep the focus and fence off the
 * page's shortcuts, and the letters that one types right after would be lost.
 */
Object.assign(globalThis, { BASE_UI_ANIMATIONS_DISABLED: true });

/**
 * What the components take from the application around them. The library knows no store and no
 * service of the page: whoever mounts it hands these over, once for the whole page.
 */
export interface UiEnvironment {
  /** Whose key names and chords are shown; "WINDOWS" stands for every system but macOS. */
  platform: "OSX" | "WINDOWS";
  /** Shortcuts are switched off, so no control may hint at one. */
  shortcutsDisabled: boolean;
  /** Blanks and invisible characters of user texts are marked. */
  displayWhitespace: boolean;
  /** Tab always moves the focus; when false it writes a tab character into code areas. */
  defaultTabBehavior: boolean;
  /** Runs the shortcuts bound inside a dialog; gets every key pressed in one. */
  onShortcutKeyDown: (event: KeyboardEvent<HTMLElement>) => void;
  /** Stands around every open dialog, so that the page knows of it and fences off its shortcuts. */
  ModalLayer: ComponentType<{ children: ReactNode }>;
  reloadPage: () => void;
}

const UiEnvironmentContext = createContext<UiEnvironment>({
  platform: "WINDOWS",
  shortcutsDisabled: false,
  displayWhitespace: true,
  defaultTabBehavior: true,
  onShortcutKeyDown: () => {},
  ModalLayer: Fragment,
  reloadPage: () => location.reload(),
});

/** Hands the page's settings and services to all components within. */
export const UiEnvironmentProvider = UiEnvironmentContext.Provider;

/** The surroundings that the page has given to its components. */
export function useUiEnvironment(): UiEnvironment {
  return useContext(UiEnvironmentContext);
}
