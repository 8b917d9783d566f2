/*
 * Draws the dialog in which a user edits the title and tags kept for one saved workspace. The
 * values it is opened with seed usePersonalDetails, which holds the edits and sends them. Enter in
 * the title and the Save button both end in handleSave. A save closes the dialog only when nothing
 * was refused, so after a failure the edits are still there for another try.
 */
import { Dialog } from "@base-ui/react/dialog";
import { t } from "@sievelab/translations";
import { useRef } from "react";
import { personalDetailsDialogHandle } from "../../connections/index.ts";
import { showToast } from "../../page/index.ts";
import {
  Button,
  DialogBody,
  DialogFooter,
  DialogHeader,
  DialogPopup,
  FormFieldGroup,
  useBusyDialog,
} from "../../ui/index.ts";
import { PersonalDetailsFields } from "./personal-details-fields.tsx";
import { usePersonalDetails } from "./use-personal-details.ts";

export interface PersonalDetailsPopupProps {
  permalinkFragment: string;
  title: string | null;
  libraryTitle: string | null;
  tags: string[];
}

/** Edits what a user notes about a saved workspace. */
export function PersonalDetailsPopup({
  permalinkFragment,
  title,
  libraryTitle,
  tags,
}: PersonalDetailsPopupProps) {
  const { fields, isChanged, isSaving, save } = usePersonalDetails(permalinkFragment, {
    title: title ?? "",
    tags,
  });
  useBusyDialog(isSaving);
  const titleField = useRef<HTMLInputElement>(null);

  async function handleSave(): Promise<void> {
    // Enter in the title gets here even while the Save button is disabled, so the check is needed
    // here too.
    if (!isChanged) return;
    if (!(await save())) {
      showToast(t("Unable to update title and tags, please try again"), { type: "error" });
      return;
    }
    showToast(t("Successfully updated title and tags"), { type: "success" });
    personalDetailsDialogHandle.close();
  }

  // The heading goes by the values the dialog was opened with, so it stays the same while the user
  // types. A title of spaces alone counts as none.
  return (
    <DialogPopup size="medium" initialFocus={titleField}>
      <DialogHeader isLoading={isSaving}>
        {title?.trim() || tags.length
          ? t("Edit personal title and tags")
          : t("Add personal title and tags")}
      </DialogHeader>
      <DialogBody>
        <FormFieldGroup>
          <PersonalDetailsFields
            {...fields}
            ref={titleField}
            libraryTitle={libraryTitle}
            disabled={isSaving}
            onSave={handleSave}
          />
        </FormFieldGroup>
      </DialogBody>
      <DialogFooter leading={t("The title and tags are only visible to you")}>
        <Button
          color="primary"
          text={t("Save")}
          disabled={!isChanged}
          loading={isSaving}
          onClick={handleSave}
        />
        <Dialog.Close disabled={isSaving} render={<Button text={t("Close")} />} />
      </DialogFooter>
    </DialogPopup>
  );
}
