/*
 * Shows a form for the password and keeps what is typed in local state. Each way out goes through
 * `onSubmit`, which clears `pendingPassword` and settles the promise that the loading batch waits
 * for: a string to try, or null.
 */
import { t } from "@sievelab/translations";
import { useRef, useState } from "react";
import {
  Button,
  Callout,
  DialogBody,
  DialogFooter,
  DialogRoot,
  DialogTitleBar,
  PortalDialogPopup,
  TextInput,
  TranslatedText,
} from "../../../ui/index.ts";
import styles from "./file-dialog.module.css";
import type { FileLoadingState } from "./use-file-loading.ts";

/** Asks for the password of a file; closed without one, the file is left out. */
export function FilePasswordDialog({
  fileName,
  reason,
  onSubmit,
}: NonNullable<FileLoadingState["pendingPassword"]>) {
  const [password, setPassword] = useState("");
  const input = useRef<HTMLInputElement>(null);
  // True when a password was tried before and did not fit; the message and the invalid mark on the
  // field both follow from it.
  const isIncorrect = reason === "incorrect";
  return (
    <DialogRoot
      open
      onOpenChange={(isOpen) => {
        // Without an answer here the batch would go on waiting behind a closed dialog, until it is
        // cancelled.
        if (!isOpen) onSubmit(null);
      }}
    >
      <PortalDialogPopup size="medium" initialFocus={input}>
        <DialogTitleBar>{t("Password required")}</DialogTitleBar>
        <form
          onSubmit={(event) => {
            // The browser would otherwise send the form and load the page anew.
            event.preventDefault();
            // Holds the same condition as the disabled button, so an empty string is not handed
            // on; leaving the file out is said by null.
            if (password) onSubmit(password);
          }}
        >
          <DialogBody className={styles.body}>
            <TranslatedText
              tag="p"
              text="Enter the password for “{1}”."
              ph1={<strong>{fileName}</strong>}
            />
            {isIncorrect && <Callout>{t("Incorrect password. Try again.")}</Callout>}
            <TextInput
              ref={input}
              type="password"
              autoComplete="off"
              aria-label={t("Password for {1}", fileName)}
              aria-invalid={isIncorrect}
              placeholder={t("Insert password...")}
              value={password}
              onValueChange={setPassword}
            />
          </DialogBody>
          <DialogFooter>
            <Button type="button" text={t("Skip file")} onClick={() => onSubmit(null)} />
            <Button type="submit" color="primary" text={t("Continue")} disabled={!password} />
          </DialogFooter>
        </form>
      </PortalDialogPopup>
    </DialogRoot>
  );
}
