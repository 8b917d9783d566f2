import { t } from "@sievelab/translations";
import { matchesQuery } from "../../page/index.ts";
import type { Settings } from "../../store/index.ts";
import { Announcement, NavButton } from "../../ui/index.ts";
import type { SettingField, SettingName } from "./setting-fields.tsx";
import { SETTINGS_NAVIGATION } from "./settings-navigation.tsx";
import styles from "./settings-search-results.module.css";

interface SettingsSearchResultsProps {
  query: string;
  settings: Settings;
  onSelect: (name: SettingName) => void;
}

/** The words by which a field is found, beside the titles above it. */
function getSearchText(field: SettingField, settings: Settings): string {
  const { label, helpText = "", getWarning, getSearchTerms } = field;
  const help = getWarning?.(settings) ?? t(helpText);
  return [t(label), help, ...(getSearchTerms?.(settings) ?? [])].join(" ");
}

/** The fields of all groups that a query finds, under the titles above them. */
export function findSettings(query: string, settings: Settings) {
  return SETTINGS_NAVIGATION.flatMap((group) =>
    group.sections.map(({ id, title, fields }) => {
      const path = `${t(group.title)} \u203a ${t(title)}`;
      const isFound = (field: SettingField) =>
        matchesQuery(query, `${path} ${getSearchText(field, settings)}`);
      return { id, path, fields: fields.filter(isFound) };
    }),
  ).filter(({ fields }) => fields.length > 0);
}

/** More would take longer to hear than to look through. */
const ANNOUNCED_RESULTS = 5;

/** What a query finds, each the way to its field. */
export function SettingsSearchResults({ query, settings, onSelect }: SettingsSearchResultsProps) {
  const found = findSettings(query, settings);
  const labels = found.flatMap(({ fields }) => fields.map(({ label }) => t(label)));
  const nothing = found.length === 0 ? t("No settings found") : "";
  return (
    <nav aria-label={t("Settings search results")}>
      {found.map(({ id, path, fields }) => (
        <section key={id} aria-label={path}>
          <h3 className={styles.path}>{path}</h3>
          {fields.map(({ name, label }) => (
            <NavButton key={name} className={styles.result} onClick={() => onSelect(name)}>
              {t(label)}
            </NavButton>
          ))}
        </section>
      ))}
      <p className={styles.none}>{nothing}</p>
      <Announcement
        value={query}
        describe={() => nothing || labels.slice(0, ANNOUNCED_RESULTS).join(", ")}
      />
    </nav>
  );
}
