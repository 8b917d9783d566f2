/*
 * Draws a button that opens a confirmation dialog, and resets the settings in the store once the
 * user confirms.
 */
import { AlertDialog } from "@base-ui/react/alert-dialog";
import { t } from "@sievelab/translations";
import { settingsReset, useAppDispatch } from "../../store/index.ts";
import { AlertDialogRoot, Button, PortalConfirmDialogPopup } from "../../ui/index.ts";
import styles from "./restore-defaults-button.module.css";

/** Gives every setting its default again, after a question. */
export function RestoreDefaultsButton() {
  // The trigger itself changes nothing: settingsReset is dispatched only from the confirm handler,
  // so leaving the dialog in another way keeps the settings. With closeOnConfirm the dialog needs
  // no open state here.
  const dispatch = useAppDispatch();
  return (
    <AlertDialogRoot>
      <AlertDialog.Trigger
        render={
          <Button
            variant="ghost"
            color="danger"
            className={styles.button}
            text={t("Restore defaults")}
          />
        }
      />
      <PortalConfirmDialogPopup
        title={t("Restore default settings?")}
        confirmText={t("Restore defaults")}
        isDanger
        closeOnConfirm
        onConfirmClick={() => dispatch(settingsReset())}
      >
        {t("This immediately replaces every setting with its default.")}
      </PortalConfirmDialogPopup>
    </AlertDialogRoot>
  );
}
