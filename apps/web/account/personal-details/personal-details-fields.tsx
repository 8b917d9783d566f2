import { t } from "@sievelab/translations";
import type { Ref } from "react";
import { accountApi, useAppSelector } from "../../store/index.ts";
import { FormField, TagInput, TextInput } from "../../ui/index.ts";

/** In UTF-16 code units. */
const MAX_TITLE_LENGTH = 150;

interface PersonalDetailsFieldsProps {
  /** That of the title. */
  ref?: Ref<HTMLInputElement>;
  title: string;
  tags: readonly string[];
  disabled: boolean;
  /** The name in the library, which counts while the user has given none. */
  libraryTitle?: string | null;
  onTitleChange: (title: string) => void;
  /** Gets every tag once. */
  onTagsChange: (tags: string[]) => void;
  /** Enter in the title asks for it. */
  onSave: () => void;
}

/** The title and tags that a user gives a saved workspace for themselves. */
export function PersonalDetailsFields({
  ref,
  title,
  tags,
  disabled,
  libraryTitle,
  onTitleChange,
  onTagsChange,
  onSave,
}: PersonalDetailsFieldsProps) {
  const skip = !useAppSelector(({ user }) => user.signedIn);
  const { data } = accountApi.useGetAllTagsQuery(undefined, { skip });
  return (
    <>
      <FormField header={t("Title")} name="personalTitle">
        <TextInput
          ref={ref}
          size="small"
          maxLength={MAX_TITLE_LENGTH}
          showLengthCounter
          placeholder={libraryTitle || t("Insert a personal title")}
          // A disabled field loses the keys, which are still wanted here when saving fails.
          readOnly={disabled}
          value={title}
          onValueChange={onTitleChange}
          onKeyDown={({ key, nativeEvent }) => {
            if (key === "Enter" && !disabled && !nativeEvent.isComposing) onSave();
          }}
        />
      </FormField>
      <FormField header={t("Tags")} name="tags" disabled={disabled}>
        <TagInput
          allowCreate
          availableTags={data?.tags ?? []}
          disabled={disabled}
          value={tags}
          onValueChange={(chosen) => onTagsChange([...new Set(chosen)])}
        />
      </FormField>
    </>
  );
}
