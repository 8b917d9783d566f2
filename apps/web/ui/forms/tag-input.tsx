/*
 * Lets the user pick tags from a list and, where allowed, add typed ones. The typed text is state
 * in here, while the chosen tags stay with the caller.
 */
import { t } from "@sievelab/translations";
import { useState } from "react";
import { ChipCombobox } from "./chip-combobox.tsx";

/** In UTF-16 code units. */
const MAX_TAG_LENGTH = 125;

interface TagInputProps {
  /** Lets the user make new tags. */
  allowCreate?: boolean;
  availableTags: readonly string[];
  disabled?: boolean;
  onValueChange: (tags: string[]) => void;
  /** The chosen tags. */
  value: readonly string[];
}

/** Chooses tags, or makes them. */
export function TagInput({
  allowCreate = false,
  availableTags,
  disabled,
  onValueChange,
  value,
}: TagInputProps) {
  const [typed, setTyped] = useState("");
  // Chosen tags stay on offer even if `availableTags` lacks them; the set drops those named in
  // both.
  const known = [...new Set([...availableTags, ...value])];
  const made = typed.trim();
  const isNew = allowCreate && made !== "" && !known.includes(made);
  const options = known.map((tag) => ({ value: tag, label: tag }));
  // Searching goes by the label, so it keeps the typed text with its outer spaces, while the value
  // is trimmed.
  const newOption = { value: made, label: typed, content: t("Add “{1}”", made) };
  return (
    <ChipCombobox
      aria-label={t("Tags")}
      disabled={disabled}
      emptyText={known.length === 0 ? t("No tags available") : t("No matching tags")}
      inputValue={typed}
      maxLength={MAX_TAG_LENGTH}
      onInputValueChange={setTyped}
      onLeave={() => {
        // Asks `value` and not `known`, so a typed tag that exists but is not chosen yet is added
        // as well.
        if (allowCreate && made !== "" && !value.includes(made)) onValueChange([...value, made]);
      }}
      onValueChange={(tags) => {
        onValueChange(tags);
        setTyped("");
      }}
      options={isNew ? [newOption, ...options] : options}
      placeholder={allowCreate ? t("Type a tag or choose a suggestion") : t("Filter by tags")}
      suggestionsLabel={t("Show tag suggestions")}
      value={value}
    />
  );
}
