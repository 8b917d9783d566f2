/*
 * Describes the settings for the flavour, delimiter and flags of a new editor as a list of fields,
 * each with a function that draws its control. The controls keep no state of their own: they read
 * the current settings from their props and write through updateSetting. The flavour leads, since
 * the delimiters and flags on offer are looked up by it, and choosing another one rewrites the
 * other two settings.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { getTranslation, t } from "@sievelab/translations";
import { DelimiterLabel, FlagLabel, FlavorBadge } from "../../editor/pattern/index.ts";
import {
  getAllFlavorInfos,
  getAvailableFlags,
  getDefaultRegexConfig,
  getDelimiterPrefix,
  getFlavorInfo,
  normalizeFlags,
} from "../../engines/index.ts";
import { describeFlag, explanationContentToText } from "../../explanation/index.ts";
import { MultiSelect, Select } from "../../ui/index.ts";
import type { ControlProps, SettingField } from "./setting-fields.tsx";

function DefaultFlavorSelect({ settings, updateSetting, label }: ControlProps) {
  // Writes three settings for one choice. If the flags stayed behind, DefaultFlagsSelect would not
  // show those that the new flavour lacks, yet they would remain stored.
  function setFlavor(chosen: RegexFlavor) {
    // Flags and delimiters mean other things in another flavour.
    const { flags, delimiter } = getDefaultRegexConfig(chosen);
    updateSetting("defaultFlavor", chosen);
    updateSetting("defaultFlags", flags);
    updateSetting("defaultDelimiter", delimiter);
  }

  return (
    <Select
      aria-label={label}
      options={getAllFlavorInfos().map(({ flavor, label }) => ({
        value: flavor,
        label,
        content: <FlavorBadge flavor={flavor} />,
      }))}
      value={settings.defaultFlavor}
      onValueChange={setFlavor}
    />
  );
}

/**
 * Offers only the delimiters of the current default flavour. The label is plain text with the
 * prefix in front: a prefix "m" and the delimiter "/" would give "m/".
 */
function DefaultDelimiterSelect({ settings, updateSetting, label }: ControlProps) {
  const { flavor, delimiters } = getFlavorInfo(settings.defaultFlavor);
  return (
    <Select
      aria-label={label}
      options={delimiters.map((value) => ({
        value,
        label: getDelimiterPrefix(flavor, value) + value,
        content: <DelimiterLabel flavor={flavor} delimiter={value} />,
      }))}
      value={settings.defaultDelimiter}
      onValueChange={(delimiter) => updateSetting("defaultDelimiter", delimiter)}
      renderValue={(value) => <DelimiterLabel flavor={flavor} delimiter={value} />}
    />
  );
}

function DefaultFlagsSelect({ settings, updateSetting, label }: ControlProps) {
  const { defaultFlavor: flavor, defaultFlags } = settings;
  const available = [...getAvailableFlags(flavor)];
  // Follows the order of the available flags, not the stored one: with g, m, i available and "ig"
  // stored, the result is g, i.
  const chosen = available.filter((flag) => defaultFlags.includes(flag));

  // Receives the whole new selection, not the change. Going from g to g, i makes "i" the added
  // flag and passes "gi" on; taking "i" away again passes "g" and null.
  function handleChange(letters: string[]) {
    // The new one wins over those that exclude it.
    const added = letters.find((flag) => !chosen.includes(flag)) ?? null;
    updateSetting("defaultFlags", normalizeFlags(flavor, letters.join(""), added));
  }

  return (
    <MultiSelect
      aria-label={label}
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

/** The flavour, delimiter and flags that a new editor begins with; the last two follow the first. */
export const defaultRegexFields: readonly SettingField[] = [
  {
    name: "defaultFlavor",
    label: "Default flavor",
    getSearchTerms: () => getAllFlavorInfos().map(({ label }) => label),
    renderControl: (props) => <DefaultFlavorSelect {...props} />,
  },
  {
    name: "defaultDelimiter",
    label: "Default delimiter",
    renderControl: (props) => <DefaultDelimiterSelect {...props} />,
  },
  {
    name: "defaultFlags",
    label: "Default flags",
    // The flags are searched for by their described labels in plain text, and only those of the
    // current default flavour count.
    getSearchTerms: ({ defaultFlavor: flavor }) =>
      [...getAvailableFlags(flavor)].map((flag) =>
        explanationContentToText(describeFlag(flag, flavor).label, { translate: getTranslation }),
      ),
    renderControl: (props) => <DefaultFlagsSelect {...props} />,
  },
];
