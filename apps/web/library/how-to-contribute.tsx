/*
 * Offers a text button that opens a dialog with the steps of publishing an entry and a link to the
 * editor. The open state is left to the dialog's root, and the button becomes its trigger through
 * the render prop, so no state or handler is kept here.
 */
import { Dialog } from "@base-ui/react/dialog";
import { t } from "@sievelab/translations";
import { HandHeart } from "lucide-react";
import { selectDefaultEditorPath, useAppSelector } from "../store/index.ts";
import { Button, DialogRoot, LinkButton, MessageDialogPopup } from "../ui/index.ts";
import styles from "./library-page.module.css";

/** Tells how an entry gets into the library. */
export function HowToContribute() {
  // Read from the store, so the link follows when the default path changes. It opens in a new tab,
  // which leaves the library and these steps in sight.
  const editorPath = useAppSelector(selectDefaultEditorPath);
  return (
    <DialogRoot>
      <Dialog.Trigger
        render={<Button variant="text" icon={HandHeart} text={t("How to contribute")} />}
      />
      <MessageDialogPopup
        title={t("How to contribute")}
        closeColor="secondary"
        action={
          <LinkButton
            color="primary"
            text={t("Open editor (new tab)")}
            to={editorPath}
            target="_blank"
          />
        }
      >
        <ol className={styles.steps}>
          <li>{t("Build and test your regex in the editor. Include example input.")}</li>
          <li>{t("Select Publish to Library, then sign in if asked.")}</li>
          <li>{t("Add a title and description. The author name is optional.")}</li>
          <li>{t("Select Publish to add your entry to the Library.")}</li>
        </ol>
        <p>
          {t(
            "Publishing creates a public copy of your workspace, including its pattern and example input.",
          )}
        </p>
      </MessageDialogPopup>
    </DialogRoot>
  );
}
