import type { Subscribe, Theme } from "@sievelab/schemas";

/** Marks the document with the system and the theme, which the style sheets select on. */
export function bindDocumentAppearance(platform: string, onTheme: Subscribe<Theme>): void {
  const bind = (root: HTMLElement) => {
    root.dataset.platform = platform;
    onTheme((theme) => {
      root.dataset.theme = theme;
    });
  };
  if (document.documentElement) {
    bind(document.documentElement);
    return;
  }
  const observer = new MutationObserver(() => {
    if (!document.documentElement) return;
    observer.disconnect();
    bind(document.documentElement);
  });
  observer.observe(document, { childList: true });
}
