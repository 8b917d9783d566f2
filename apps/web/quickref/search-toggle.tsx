import { t } from "@sievelab/translations";
import { Search, X } from "lucide-react";
import { useRef } from "react";
import { usePageValue, useUpdateEffect } from "../page/index.ts";
import { IconButton } from "../ui/index.ts";
import { openReferenceSearch, REFERENCE_SEARCH_ID, referenceSearch } from "./reference-view.ts";

/** Opens the search of the quick reference and closes it. */
export function QuickrefSearchToggle() {
  const isOpen = usePageValue(referenceSearch) !== null;
  const button = useRef<HTMLButtonElement>(null);
  useUpdateEffect(() => {
    // The search field had the focus and is gone.
    if (!isOpen) button.current?.focus();
  }, [isOpen]);
  return (
    <IconButton
      ref={button}
      variant="ghost"
      icon={isOpen ? X : Search}
      tooltip={isOpen ? t("Close search") : t("Search reference")}
      aria-expanded={isOpen}
      aria-controls={isOpen ? REFERENCE_SEARCH_ID : undefined}
      onClick={() => (isOpen ? referenceSearch.set(null) : openReferenceSearch())}
    />
  );
}
