import { t } from "@sievelab/translations";
import { LazyPanel } from "../lazy/lazy-panel.tsx";
import type { MarkdownContainerProps } from "./markdown-container.tsx";

const load = async () => (await import("./markdown-container.tsx")).MarkdownContainer;

/** A text in markdown; the code that reads it is fetched with the first one. */
export function LazyMarkdownContainer(props: MarkdownContainerProps) {
  return <LazyPanel load={load} componentProps={props} loadingText={t("Loading content...")} />;
}
