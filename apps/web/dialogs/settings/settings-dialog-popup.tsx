import { t } from "@sievelab/translations";
import { Search } from "lucide-react";
import { type KeyboardEvent, useLayoutEffect, useMemo, useRef, useState } from "react";
import { settingsUpdated, useAppDispatch, useAppSelector } from "../../store/index.ts";
import { DialogFooter, TextInput } from "../../ui/index.ts";
import { SectionDialogPopup } from "../section-navigation/section-dialog-popup.tsx";
import { SectionNavigationLayout } from "../section-navigation/section-navigation-layout.tsx";
import { SettingTargetContext } from "./fields/setting-target.ts";
import { RestoreDefaultsButton } from "./restore-defaults-button.tsx";
import { SettingsSearchResults } from "./search/settings-search-results.tsx";
import type { SettingName, SettingsAccess } from "./settings-access.ts";
import { SETTING_SECTIONS, SETTINGS_NAVIGATION } from "./settings-navigation.ts";
import { useLanguageChange } from "./use-language-change.ts";

const MAX_QUERY_LENGTH = 100;

const [firstGroup] = SETTINGS_NAVIGATION;

function isSettingName(name: string | null): name is SettingName {
  return name !== null && Object.hasOwn(SETTING_SECTIONS, name);
}

function findSection(setting: SettingName | null): string {
  return setting === null ? firstGroup.sections[0].id : SETTING_SECTIONS[setting];
}

/** The settings, with the one in view that has the key `setting`. */
export function SettingsDialogPopup({ setting: key }: { setting: string | null }) {
  const setting = isSettingName(key) ? key : null;
  const dispatch = useAppDispatch();
  const settings = useAppSelector((state) => state.settings);
  const content = useRef<HTMLElement>(null);
  const [openedOn, setOpenedOn] = useState(setting);
  const [activeSection, setActiveSection] = useState(() => findSection(setting));
  const [target, setTarget] = useState(setting);
  const [query, setQuery] = useState("");
  useLanguageChange(settings.language);

  function showSetting(name: SettingName | null) {
    setActiveSection(findSection(name));
    setTarget(name);
  }

  // Opened again on another setting while it was open.
  if (setting !== openedOn) {
    setOpenedOn(setting);
    showSetting(setting);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: another section begins at its top
  useLayoutEffect(() => {
    content.current?.scrollTo({ top: 0 });
  }, [activeSection]);

  const access: SettingsAccess = {
    settings,
    updateSetting: (name, value) => dispatch(settingsUpdated({ [name]: value })),
  };
  const targetContext = useMemo(() => ({ name: target, setTarget }), [target]);
  const group =
    SETTINGS_NAVIGATION.find(({ sections }) => sections.some(({ id }) => id === activeSection)) ??
    firstGroup;

  function handleSearchKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    if (event.key !== "Escape" || query === "") return;
    // The next one closes the dialog.
    event.stopPropagation();
    setQuery("");
  }

  return (
    <SectionDialogPopup aria-label={group.dialogTitle()}>
      <SectionNavigationLayout
        ariaLabel={t("Settings sections")}
        items={SETTINGS_NAVIGATION.map(({ title, icon, sections }) => ({
          value: sections[0].id,
          label: title(),
          icon,
        }))}
        value={group.sections[0].id}
        onValueChange={(section) => {
          setActiveSection(section);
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
            <SettingsSearchResults query={query} onSelect={showSetting} {...access} />
          )
        }
      >
        <SettingTargetContext value={targetContext}>
          {group.sections.map(({ id, title, component: Section }) => (
            <Section key={id} id={id} title={title()} {...access} />
          ))}
        </SettingTargetContext>
      </SectionNavigationLayout>
      <DialogFooter showCloseButton leading={<RestoreDefaultsButton />} />
    </SectionDialogPopup>
  );
}
