import { t } from "@sievelab/translations";
import { Search } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { useNavigate } from "react-router";
import { trackEvent, useDebounced } from "../page/index.ts";
import { TextInput } from "../ui/index.ts";
import styles from "./library-page.module.css";
import { changeSearch, createLibraryUrl, useWantedQuery } from "./library-query.ts";

/** How long the user may go on typing before the list follows, in milliseconds. */
const SEARCH_DELAY = 500;

/** In UTF-16 code units. */
const MAX_SEARCH_LENGTH = 128;

/** Searches the library while the user types. */
export function LibrarySearch({ disabled }: { disabled: boolean }) {
  const navigate = useNavigate();
  const { query, isEntry } = useWantedQuery();
  const [text, setText] = useState(query.search);
  // The filters may change while a search waits.
  const present = useRef(query);
  present.current = query;
  const sent = useRef(query.search);

  const search = useDebounced(
    (typed: string) => {
      sent.current = typed;
      trackEvent("library.searched", { has_query: typed.trim() !== "" });
      void navigate(createLibraryUrl(changeSearch(present.current, typed)));
    },
    SEARCH_DELAY,
    "cancel",
    [navigate],
  );

  // A way back in the history brings another search; what is being typed stays.
  useEffect(() => {
    if (query.search === sent.current) return;
    sent.current = query.search;
    setText(query.search);
  }, [query.search]);

  // It would lead away from the entry.
  useEffect(() => {
    if (!isEntry) return;
    search.cancel();
    setText(present.current.search);
  }, [isEntry, search]);

  return (
    <TextInput
      type="search"
      data-page-start
      className={styles.search}
      icon={Search}
      clearButton
      maxLength={MAX_SEARCH_LENGTH}
      placeholder={t("Search community submissions...")}
      aria-label={t("Search community submissions...")}
      disabled={disabled}
      value={text}
      onValueChange={(typed) => {
        setText(typed);
        search(typed);
      }}
    />
  );
}
