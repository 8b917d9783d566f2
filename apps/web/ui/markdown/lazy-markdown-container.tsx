import { createLazyPanel } from "../lazy/lazy-panel.tsx";

/** A text in markdown; the code that reads it is fetched with the first one. */
export const LazyMarkdownContainer = createLazyPanel(
  async () => (await import("./markdown-container.tsx")).MarkdownContainer,
  { loadingText: "Loading content..." },
);
