import { t } from "@sievelab/translations";
import { Search } from "lucide-react";
import {
  type KeyboardEvent,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { switchLanguage } from "../../page/index.ts";
import { settingsUpdated, useAppDispatch, useAppSelector } from "../../store/index.ts";
import { DialogFooter, TextInput } from "../../ui/index.ts";
import { SectionDialogPopup } from "../section-navigation/section-dialog-popup.tsx";
import { SectionNavigationLayout } from "../section-navigation/section-navigation-layout.tsx";
import { RestoreDefaultsButton } from "./restore-defaults-button.tsx";
import type { SettingsAccess } from "./setting-fields.tsx";
import { SETTINGS_NAVIGATION } from "./settings-navigation.tsx";
import { findSettings, SettingsSearchResults } from "./settings-search-results.tsx";
import { SectionFields, type SettingTarget } from "./settings-section.tsx";

const MAX_QUERY_LENGTH = 100;

/** The group that shows a setting; the first one for none, or one that is not known. */
function findGroup(setting: string | null) {
  return (
    SETTINGS_NAVIGATION.find(({ sections }) =>
      sections.some(({ fields }) => fields.some(({ name }) => name === setting)),
    ) ?? SETTINGS_NAVIGATION[0]
  );
}

const toTarget = (name: string | null): SettingTarget | null => (name === null ? null : { name });

/** The settings, with the one in view that has the key `setting`. */
export function SettingsDialogPopup({ setting }: { setting: string | null }) {
  const dispatch = useAppDispatch();
  const settings = useAppSelector((state) => state.settings);
  const content = useRef<HTMLElement>(null);
  const [openedOn, setOpenedOn] = useState(setting);
  const [group, setGroup] = useState(() => findGroup(setting));
  const [target, setTarget] = useState(() => toTarget(setting));
  const [query, setQuery] = useState("");
  useLanguageChange(settings.language);

  function showSetting(name: string | null) {
    setGroup(findGroup(name));
    setTarget(toTarget(name));
  }

  // Opened again on another setting while it was open.
  if (setting !== openedOn) {
    setOpenedOn(setting);
    showSetting(setting);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: another group begins at its top
  useLayoutEffect(() => {
    content.current?.scrollTo({ top: 0 });
  }, [group]);

  const access: SettingsAccess = {
    settings,
    updateSetting: (name, value) => dispatch(settingsUpdated({ [name]: value })),
  };
  const endHighlight = useCallback(() => setTarget(null), []);

  function handleSearchKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    const [first] = event.key === "Enter" ? findSettings(query, settings) : [];
    if (first) {
      // The control that gets the focus would be pressed by the same key.
      event.preventDefault();
      showSetting(first.fields[0]!.name);
    }
    if (event.key !== "Escape" || query === "") return;
    // The next one closes the dialog.
    event.stopPropagation();
    setQuery("");
  }

  return (
    <SectionDialogPopup aria-label={t(group.dialogTitle)}>
      <SectionNavigationLayout
        ariaLabel={t("Settings sections")}
        items={SETTINGS_NAVIGATION.map(({ title, icon }) => ({
          value: title,
          label: t(title),
          icon,
        }))}
        value={group.title}
        onValueChange={(title) => {
          setGroup(SETTINGS_NAVIGATION.find((each) => each.title === title) ?? group);
          setTarget(null);
        }}
        contentRef={content}
        search={
          <TextInput
            size="small"
            icon={Search}
            clearButton
            aria-label={t("Search settings")}
            placeholder={t("Search settings")}
            maxLength={MAX_QUERY_LENGTH}
            value={query}
            onValueChange={setQuery}
            onKeyDown={handleSearchKeyDown}
          />
        }
        searchResults={
          query.trim() === "" ? null : (
            <SettingsSearchResults query={query} settings={settings} onSelect={showSetting} />
          )
        }
      >
        {group.sections.map((section) => (
          <SectionFields
            key={section.id}
            section={section}
            target={target}
            onHighlightEnd={endHighlight}
            {...access}
          />
        ))}
      </SectionNavigationLayout>
      <DialogFooter showCloseButton leading={<RestoreDefaultsButton />} />
    </SectionDialogPopup>
  );
}

/**
 * Makes the application speak another language once the component is gone, if it was chosen
 * meanwhile. Not at once: every page is loaded again for it.
 */
function useLanguageChange(language: string): void {
  const [spoken] = useState(language);
  const chosen = useRef(language);
  useEffect(() => {
    chosen.current = language;
  }, [language]);
  useEffect(
    () => () => {
      if (chosen.current !== spoken) void switchLanguage(chosen.current);
    },
    [spoken],
  );
}
