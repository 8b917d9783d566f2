import type { Theme } from "@sievelab/schemas";
import { clearCssVariables, getCssVariable, getDesktopRuntime } from "../../page/index.ts";
import {
  type AppStore,
  currentThemeChanged,
  selectColorScheme,
  watchState,
} from "../../store/index.ts";

/** Writes an attribute of the root element that style sheets select on; tells whether it changed. */
function writeRootAttribute(name: "regexColors" | "matchColors" | "textSize", value: string) {
  const { dataset } = document.documentElement;
  if (dataset[name] === value) return false;
  dataset[name] = value;
  return true;
}

/**
 * Keeps the document in step with the theme and the settings for as long as the page lives. What is
 * being printed stays as it is until that ends.
 */
export function syncDocumentAppearance(store: AppStore): void {
  const print = matchMedia("print");
  let theme: Theme = "light";

  function apply(): void {
    const state = store.getState();
    if (!state.settings.isRestored || print.matches) return;
    const hasNewTheme = state.general.currentTheme !== theme;
    const hasNewRegexColors = writeRootAttribute(
      "regexColors",
      selectColorScheme(state, "regexColorScheme"),
    );
    const hasNewMatchColors = writeRootAttribute(
      "matchColors",
      selectColorScheme(state, "matchColorScheme"),
    );
    writeRootAttribute("textSize", state.settings.textSize);
    if (hasNewTheme || hasNewRegexColors || hasNewMatchColors) {
      clearCssVariables();
      writeThemeColor();
    }
    if (hasNewTheme) store.dispatch(currentThemeChanged(theme));
  }

  watchState(store, ({ settings }) => settings, apply);
  print.addEventListener("change", apply);
  getDesktopRuntime().onTheme((pushed) => {
    theme = pushed;
    apply();
  });
}

function writeThemeColor(): void {
  const color = getCssVariable("--color-primary-blue");
  const element = document.querySelector("meta[name=theme-color]");
  if (color !== "") element?.setAttribute("content", String(color));
}
