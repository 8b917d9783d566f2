/*
 * Draws the sections of all groups once more, each inside a search context that carries the query
 * and its path. The fields read that context and decide for themselves whether they appear.
 */
import { t } from "@sievelab/translations";
import type { SettingName, SettingsAccess } from "../settings-access.ts";
import { SETTINGS_NAVIGATION } from "../settings-navigation.ts";
import { SettingsSearchContext } from "./settings-search-context.ts";
import styles from "./settings-search-results.module.css";

interface SettingsSearchResultsProps extends SettingsAccess {
  query: string;
  onSelect: (name: SettingName) => void;
}

/** The settings of all groups that a query finds: the dialog's own sections, drawn as results. */
export function SettingsSearchResults({
  query,
  onSelect,
  settings,
  updateSetting,
}: SettingsSearchResultsProps) {
  // The sections of all groups become siblings in one flat list, so their ids, used as keys, must
  // differ across groups as well.
  return (
    <nav aria-label={t("Settings search results")} className={styles.results}>
      {SETTINGS_NAVIGATION.flatMap((group) =>
        group.sections.map(({ id, title, component: Section }) => (
          <SettingsSearchContext
            key={id}
            value={{ query, path: `${group.title()} \u203a ${title()}`, onSelect }}
          >
            <Section id={id} title={title()} settings={settings} updateSetting={updateSetting} />
          </SettingsSearchContext>
        )),
      )}
      <p role="status" className={styles.none}>
        {t("No settings found")}
      </p>
    </nav>
  );
}
