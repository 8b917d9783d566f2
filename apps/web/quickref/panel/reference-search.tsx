/*
 * Shows the shared search text in a field and writes each keystroke straight back, so the list
 * follows at once while the count of searches waits for a pause.
 */
import { t } from "@sievelab/translations";
import { Search } from "lucide-react";
import { useState } from "react";
import { trackEvent, useDebounced } from "../../page/index.ts";
import { TextInput } from "../../ui/index.ts";
import { REFERENCE_SEARCH_ID, referenceSearch, takeSearchFocus } from "../reference-view.ts";
import styles from "./quickref.module.css";

/** The field that searches all tokens. */
export function ReferenceSearch({ value }: { value: string }) {
  // Passed as a function, so it runs when the field is made and not on later renders, which would
  // find the wish for focus already taken.
  const [isOpened] = useState(takeSearchFocus);
  const countSearch = useDebounced(
    (term: string) => {
      if (term.trim()) trackEvent("quickref.searched");
    },
    300,
    "cancel",
  );
  return (
    <TextInput
      id={REFERENCE_SEARCH_ID}
      className={styles.search}
      size="small"
      icon={Search}
      clearButton
      autoFocus={isOpened}
      spellCheck={false}
      aria-label={t("Search reference")}
      placeholder={t("Search all tokens")}
      value={value}
      onValueChange={(term) => {
        referenceSearch.set(term);
        countSearch(term);
      }}
      onKeyDown={(event) => {
        if (event.key !== "Escape") return;
        // A drawer around the panel would close, too.
        event.stopPropagation();
        // Null brings the categories back; an empty string would leave the search open.
        referenceSearch.set(null);
      }}
    />
  );
}
