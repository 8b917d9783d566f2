/*
 * Decides which categories the quick reference offers for a flavor and draws the select that
 * switches between them. Both parts read one list, built when the module loads, so the offer and
 * the options follow the same order. The select keeps no choice of its own: the value comes in as
 * a prop and a new choice goes out through `onValueChange`.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { List, Star } from "lucide-react";
import { trackEvent } from "../../page/index.ts";
import { type IconComponent, quickrefCategoryIcons, Select } from "../../ui/index.ts";
import { type QuickrefCategory, quickrefEntries } from "../content/categories.ts";
import styles from "./quickref.module.css";

interface CategoryLook {
  category: QuickrefCategory;
  label: string;
  icon: IconComponent;
}

/**
 * These two stay in front, in this order, and are left out of the sorting. Their number, 2, is
 * also the index of the option that gets the separator before it.
 */
const wholes: readonly CategoryLook[] = [
  { category: "ALL_TOKENS", label: t("All Tokens"), icon: List },
  { category: "COMMON_TOKENS", label: t("Frequently Used Tokens"), icon: Star },
];

/**
 * The order written here does not reach the reader: the topics are sorted by their translated
 * labels, so it changes with the language.
 */
const topics: readonly CategoryLook[] = [
  { category: "GENERAL_TOKENS", label: t("General Tokens"), icon: quickrefCategoryIcons.general },
  { category: "ANCHORS", label: t("Anchors"), icon: quickrefCategoryIcons.anchors },
  { category: "META_SEQUENCES", label: t("Meta Sequences"), icon: quickrefCategoryIcons.meta },
  { category: "QUANTIFIERS", label: t("Quantifiers"), icon: quickrefCategoryIcons.quantifiers },
  {
    category: "GROUP_CONSTRUCTS",
    label: t("Group Constructs"),
    icon: quickrefCategoryIcons.groups,
  },
  {
    category: "CHARACTER_CLASSES",
    label: t("Character Classes"),
    icon: quickrefCategoryIcons.characterClasses,
  },
  {
    category: "FLAGS_MODIFIERS",
    label: t("Flags/Modifiers"),
    icon: quickrefCategoryIcons.flagsModifiers,
  },
  { category: "SUBSTITUTION", label: t("Substitution"), icon: quickrefCategoryIcons.substitution },
];

// The panel is fetched when it is first shown: by then the page speaks its language.
const categories = [...wholes, ...topics.toSorted((a, b) => a.label.localeCompare(b.label))];

/** The categories that have something for a flavour, in the order in which they are offered. */
export function getOfferedCategories(flavor: RegexFlavor): QuickrefCategory[] {
  // One entry with the flavor is enough to offer a category; a category with none is left out.
  return categories
    .map(({ category }) => category)
    .filter((category) =>
      quickrefEntries[category].some(({ flavors }) => flavors.includes(flavor)),
    );
}

interface CategorySelectProps {
  offered: readonly QuickrefCategory[];
  /**
   * Should be one of `offered`: the closed select looks up its icon and label among those options
   * and shows neither for another value.
   */
  value: QuickrefCategory;
  onValueChange: (category: QuickrefCategory) => void;
}

/** The choice of what the quick reference lists. */
export function CategorySelect({ offered, value, onValueChange }: CategorySelectProps) {
  // Filtering the full list keeps its order, whatever the order of `offered`.
  const options = categories
    .filter(({ category }) => offered.includes(category))
    .map(({ category, label, icon: Icon }, index) => ({
      value: category,
      label,
      content: (
        <span className={styles.category}>
          <Icon />
          <span>{label}</span>
        </span>
      ),
      separatorBefore: index === wholes.length,
    }));
  return (
    <Select
      aria-label={t("Reference category")}
      variant="inline"
      color="action"
      options={options}
      value={value}
      renderValue={(category) => options.find((option) => option.value === category)?.content}
      onValueChange={(category) => {
        trackEvent("quickref.category_selected", { category });
        onValueChange(category);
      }}
    />
  );
}
