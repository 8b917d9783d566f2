/*
 * Writes a page's title and description to the document and the store in one effect, which runs
 * after rendering and again when an input changes. Nothing is restored on unmounting.
 */
import { useEffect } from "react";
import { defaultPageDescription, defaultPageTitle, formatPageTitle } from "../page/index.ts";
import { documentTitleChanged, metaDescriptionChanged } from "./general-slice.ts";
import { useAppDispatch } from "./store-hooks.ts";

interface PageDescription {
  title?: string | null;
  description?: string;
  enabled?: boolean;
}

/** Gives the page its title and description, in the document and in the store. */
export function useDocumentTitle({
  title = null,
  description = defaultPageDescription,
  enabled = true,
}: PageDescription): void {
  const dispatch = useAppDispatch();
  useEffect(() => {
    if (!enabled) return;
    // A null title shows the default in the document, while the store receives the null itself.
    document.title = formatPageTitle(title ?? defaultPageTitle);
    document.querySelector("meta[name=description]")?.setAttribute("content", description);
    dispatch(documentTitleChanged(title));
    dispatch(metaDescriptionChanged(description));
  }, [dispatch, title, description, enabled]);
}
