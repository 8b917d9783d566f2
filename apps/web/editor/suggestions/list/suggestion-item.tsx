/*
 * Draws one row of the suggestion list and passes pointer actions on to the editor. Hovering only
 * dispatches a new selected index; the row is highlighted once the editor's state comes back
 * through the props. Pressing the mouse applies the option. Moving the selection leaves the option
 * objects as they are, so memo redraws just the row that loses it and the one that gains it.
 */
import type { EditorView } from "@codemirror/view";
import { memo } from "react";
import { type IconComponent, quickrefCategoryIcons } from "../../../ui/index.ts";
import type { CompletionOption } from "../completion/completion-option.ts";
import { selectSuggestion } from "../completion/suggestion-list-state.ts";
import type { SuggestionCategory } from "../planning/option-ranks.ts";
import styles from "./suggestion-list.module.css";

/**
 * The Record type makes a category without an icon a type error.
 */
const suggestionCategoryIcons: Record<SuggestionCategory, IconComponent> = {
  anchors: quickrefCategoryIcons.anchors,
  "character-classes": quickrefCategoryIcons.characterClasses,
  "flags-modifiers": quickrefCategoryIcons.flagsModifiers,
  general: quickrefCategoryIcons.general,
  groups: quickrefCategoryIcons.groups,
  meta: quickrefCategoryIcons.meta,
  quantifiers: quickrefCategoryIcons.quantifiers,
  substitution: quickrefCategoryIcons.substitution,
};

interface SuggestionItemProps {
  cmInstance: EditorView;
  option: CompletionOption;
  /** The option's place in the editor's list. */
  index: number;
  /**
   * Must equal the id that the editor names as its active descendant, or assistive technology
   * loses the selected row.
   */
  id: string;
  isSelected: boolean;
}

/** One suggestion: the syntax, with its slots marked, and what it means. */
export const SuggestionItem = memo(function SuggestionItem({
  cmInstance,
  option,
  index,
  id,
  isSelected,
}: SuggestionItemProps) {
  const { label, description, category } = option;
  const Icon = category && suggestionCategoryIcons[category];
  return (
    // biome-ignore lint/a11y/useFocusableInteractive: the focus stays in the editor, which names the selected row
    <div
      id={id}
      role="option"
      aria-selected={isSelected}
      className={styles.item}
      onPointerMove={() => {
        // Pointer moves come in quick succession, so the check spares a transaction for each one
        // within the selected row.
        if (!isSelected) cmInstance.dispatch({ effects: selectSuggestion.of(index) });
      }}
      onMouseDown={() => {
        option.apply(cmInstance);
        // The focus may be in the search field; bringing it back to the editor also ends the
        // search.
        cmInstance.focus();
      }}
    >
      {Icon && <Icon className={styles.icon} />}
      <code className={styles.label}>
        {label.map(({ type, value }, part) =>
          type === "slot" ? (
            // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a label never move
            <span key={part} className={styles.slot}>
              {value}
            </span>
          ) : (
            value
          ),
        )}
      </code>
      {description && <span className={styles.description}>{description}</span>}
    </div>
  );
});
