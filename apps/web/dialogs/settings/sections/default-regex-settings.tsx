/*
 * Draws the section for what a new editor starts with: flavour, delimiter, flags and function. The
 * section component reads the settings and does all the writing; the two selects at the end get
 * plain values and report changes through onChange. The flavour comes first in the flow of data,
 * because it determines which delimiters and flags can be chosen.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { getTranslation, t } from "@sievelab/translations";
import { DelimiterLabel, FlagLabel, FlavorBadge } from "../../../editor/pattern/index.ts";
import {
  getAllFlavorInfos,
  getAvailableFlags,
  getDefaultRegexConfig,
  getFlavorInfo,
  normalizeFlags,
} from "../../../engines/index.ts";
import { describeFlag, explanationContentToText } from "../../../explanation/index.ts";
import { MultiSelect, Select } from "../../../ui/index.ts";
import { SettingField } from "../fields/setting-field.tsx";
import { SettingSelectField } from "../fields/setting-select-field.tsx";
import { SettingsSection } from "../fields/settings-section.tsx";
import { bindChoice } from "../settings-access.ts";
import type { SettingsSectionProps } from "./settings-section-props.ts";

/** What a new editor begins with. */
export function DefaultRegexSettings({ id, title, ...access }: SettingsSectionProps) {
  // Both parts are needed here one by one, while access stays whole for bindChoice, which supplies
  // the name, value and change handler of the function field.
  const { settings, updateSetting } = access;
  const { defaultFlavor: flavor, defaultFlags, defaultDelimiter } = settings;

  // One choice leads to three updates, so that the delimiter and flags come from the defaults of
  // the chosen flavour and not from the previous one.
  function setFlavor(chosen: RegexFlavor) {
    // Flags and delimiters mean other things in another flavour.
    const { flags, delimiter } = getDefaultRegexConfig(chosen);
    updateSetting("defaultFlavor", chosen);
    updateSetting("defaultFlags", flags);
    updateSetting("defaultDelimiter", delimiter);
  }

  return (
    <SettingsSection
      id={id}
      title={title}
      helpText={t(
        "These settings apply only when opening a new editor. Permalinks and saved entries load their own data instead.",
      )}
    >
      <SettingField
        name="defaultFlavor"
        label={t("Default flavor")}
        searchTerms={getAllFlavorInfos().map(({ label }) => label)}
      >
        <Select
          aria-label={t("Default flavor")}
          options={getAllFlavorInfos().map(({ flavor: value, label }) => ({
            value,
            label,
            content: <FlavorBadge flavor={value} />,
          }))}
          value={flavor}
          onValueChange={setFlavor}
        />
      </SettingField>
      <SettingField name="defaultDelimiter" label={t("Default delimiter")}>
        <DefaultDelimiterSelect
          flavor={flavor}
          delimiter={defaultDelimiter}
          onChange={(delimiter) => updateSetting("defaultDelimiter", delimiter)}
        />
      </SettingField>
      <SettingField
        name="defaultFlags"
        label={t("Default flags")}
        searchTerms={[...getAvailableFlags(flavor)].map((flag) =>
          explanationContentToText(describeFlag(flag, flavor).label, { translate: getTranslation }),
        )}
      >
        <DefaultFlagsSelect
          flavor={flavor}
          flags={defaultFlags}
          onChange={(flags) => updateSetting("defaultFlags", flags)}
        />
      </SettingField>
      <SettingSelectField
        label={t("Default function")}
        options={[
          { value: "MATCH", label: t("Match") },
          { value: "SUBSTITUTION", label: t("Substitution") },
          { value: "EXTRACTION", label: t("Extraction") },
          { value: "UNIT_TESTS", label: t("Unit Tests") },
        ]}
        {...bindChoice(access, "defaultFunction")}
      />
    </SettingsSection>
  );
}

interface DefaultDelimiterSelectProps {
  flavor: RegexFlavor;
  delimiter: string;
  onChange: (delimiter: string) => void;
}

/**
 * Knows nothing of the settings: the flavour only serves to look up the delimiters and their
 * common prefix. The value reported is the bare delimiter; the prefix appears in the label and the
 * drawn content alone.
 */
function DefaultDelimiterSelect({ flavor, delimiter, onChange }: DefaultDelimiterSelectProps) {
  const { delimiters, delimiterPrefix: prefix } = getFlavorInfo(flavor);
  return (
    <Select
      aria-label={t("Default delimiter")}
      options={delimiters.map((value) => ({
        value,
        label: prefix + value,
        content: <DelimiterLabel delimiter={value} prefix={prefix} />,
      }))}
      value={delimiter}
      onValueChange={onChange}
      renderValue={(value) => <DelimiterLabel delimiter={value} prefix={prefix} />}
    />
  );
}

/**
 * The flags travel as one string of letters in both directions, while the select inside works with
 * a list.
 */
interface DefaultFlagsSelectProps {
  flavor: RegexFlavor;
  flags: string;
  onChange: (flags: string) => void;
}

function DefaultFlagsSelect({ flavor, flags, onChange }: DefaultFlagsSelectProps) {
  const available = [...getAvailableFlags(flavor)];
  // Letters that the flavour does not offer drop out here, and the rest take the order of the
  // available flags. With g, i, x available and "xgz" given, the list is g, x.
  const chosen = available.filter((flag) => flags.includes(flag));

  // Compares the new selection with the one drawn last to find the added letter. If g, x becomes
  // g, i, x, that letter is "i"; if a flag is only removed, it is null.
  function handleChange(letters: string[]) {
    // The new one wins over those that exclude it.
    const added = letters.find((flag) => !chosen.includes(flag)) ?? null;
    // The added letter goes along separately because the joined string alone does not tell which
    // flag was chosen last.
    onChange(normalizeFlags(flavor, letters.join(""), added));
  }

  // An empty selection joins to an empty string, which is falsy, so the closed select then reads
  // "No flags".
  return (
    <MultiSelect
      aria-label={t("Default flags")}
      options={available.map((flag) => ({
        value: flag,
        label: flag,
        content: <FlagLabel flag={flag} flavor={flavor} />,
      }))}
      value={chosen}
      onValueChange={handleChange}
      renderValue={(letters) => letters.join("") || t("No flags")}
    />
  );
}
