/*
 * Describes as plain data the one setting that a layer's operation leaves open, so that a menu can
 * offer it without knowing the operation. The operation selects the case, the current value comes
 * from the layer's settings, and each option carries the settings to store once it is picked. A
 * caller finds the option by its value and dispatches what it holds. Nothing is kept between
 * calls, and the labels are translated anew each time.
 */
import type { PipelineLayer } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { ArrowDownAZ, ArrowDownZA, Check, X } from "lucide-react";
import type { IconComponent } from "../../ui/index.ts";

interface LayerOption {
  value: string;
  label: string;
  /** In a menu, where nothing stands around the word. */
  menuLabel?: string;
  icon?: IconComponent;
  /**
   * The type is the union over all operations, so the compiler does not notice an option whose
   * settings belong to another operation. Each case has to pair them correctly itself.
   */
  settings: PipelineLayer["settings"];
}

/** What can be chosen of how a layer works, besides its operation. */
export interface LayerChoice {
  caption: string;
  label: string;
  /**
   * Has to equal the value of one option, or the menu marks none as chosen.
   */
  value: string;
  options: LayerOption[];
}

/** Gives the choice that the layer's operation leaves; null for one that has a single way to work. */
export function getLayerChoice(layer: PipelineLayer): LayerChoice | null {
  // There is no default on purpose of the types: in strict mode TypeScript reports an operation
  // without a case, because the function could then end without a return. The switch also narrows
  // the settings to those of the operation.
  switch (layer.operation) {
    case "sort-lines":
      return {
        caption: t("Sort direction"),
        label: t("Sort direction"),
        value: layer.settings.direction,
        options: [
          {
            value: "ascending",
            label: t("Ascending"),
            icon: ArrowDownAZ,
            settings: { direction: "ascending" },
          },
          {
            value: "descending",
            label: t("Descending"),
            icon: ArrowDownZA,
            settings: { direction: "descending" },
          },
        ],
      };
    case "filter-lines":
      return {
        caption: t("Filter mode"),
        label: t("Filter mode"),
        value: layer.settings.mode,
        options: [
          { value: "keep", label: t("Keep matches"), icon: Check, settings: { mode: "keep" } },
          { value: "remove", label: t("Remove matches"), icon: X, settings: { mode: "remove" } },
        ],
      };
    case "case-transform":
      return {
        caption: t("Case"),
        label: t("Case"),
        value: layer.settings.case,
        options: [
          { value: "uppercase", label: t("Uppercase"), settings: { case: "uppercase" } },
          { value: "lowercase", label: t("Lowercase"), settings: { case: "lowercase" } },
        ],
      };
    case "limit-lines": {
      // The count is carried into both options, since only the side is chosen here. For a layer
      // that keeps the first 10 lines, the second option holds from "last" and count 10; without
      // the count, the picked settings would lack it.
      const { count, from } = layer.settings;
      return {
        caption: t("Keep"),
        label: t("Keep lines"),
        value: from,
        options: [
          {
            value: "first",
            label: t("First"),
            menuLabel: t("First lines"),
            settings: { from: "first", count },
          },
          {
            value: "last",
            label: t("Last"),
            menuLabel: t("Last lines"),
            settings: { from: "last", count },
          },
        ],
      };
    }
    // The names of the forms are the same in every language and so serve as value and label
    // untranslated. The const assertion keeps them literal, as the settings require.
    case "normalize-unicode":
      return {
        caption: t("Normalization form"),
        label: t("Normalization form"),
        value: layer.settings.form,
        options: (["NFC", "NFD", "NFKC", "NFKD"] as const).map((form) => ({
          value: form,
          label: form,
          settings: { form },
        })),
      };
    // These have nothing to choose here, and the tab menu leaves out the submenu when it gets
    // null.
    case "trim-lines":
    case "unique-lines":
    case "remove-empty-lines":
    case "replace":
    case "extract":
      return null;
  }
}
