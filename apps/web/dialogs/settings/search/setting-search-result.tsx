/*
 * Decides for a single field whether it matches the query, and draws it as a button that reports
 * the name of the setting.
 */
import { useContext } from "react";
import { nodeToText } from "../../../page/index.ts";
import { NavButton } from "../../../ui/index.ts";
import type { SettingFieldProps } from "../fields/setting-field.tsx";
import { matchesSettingsQuery } from "./matches-settings-query.ts";
import { SettingsSearchContext } from "./settings-search-context.ts";
import styles from "./settings-search-results.module.css";

/** The way to the field of a setting, if the search has found it. */
export function SettingSearchResult({
  name,
  label,
  helpText,
  searchTerms = [],
}: SettingFieldProps) {
  const search = useContext(SettingsSearchContext);
  if (!search) return null;
  // Includes the path, so the query is compared with the names of the group and section too, not
  // only with the field's own words.
  const text = [search.path, label, nodeToText(helpText), ...searchTerms].join(" ");
  if (!matchesSettingsQuery(search.query, text)) return null;
  return (
    <NavButton data-setting-result className={styles.result} onClick={() => search.onSelect(name)}>
      {label}
    </NavButton>
  );
}
