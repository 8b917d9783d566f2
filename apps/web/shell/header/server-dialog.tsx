/*
 * Lets the user enter a server address and hands it to the desktop runtime. The dialog starts open
 * when the runtime knows no server, and opens again whenever the runtime asks for it. Submitting
 * completes the address and waits for the connection: success closes the dialog, failure keeps it
 * open with the message.
 */
import { getErrorMessage } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { type FormEvent, useEffect, useId, useRef, useState } from "react";
import { getDesktopRuntime } from "../../page/index.ts";
import {
  Button,
  Callout,
  DialogBody,
  DialogFooter,
  DialogRoot,
  FormField,
  FormFieldGroup,
  PortalDialogPopup,
  TextInput,
} from "../../ui/index.ts";

/** People name a server without the way to it; one on their own computer does without encryption. */
function completeAddress(address: string): string {
  if (/^https?:/i.test(address)) return address;
  const isOwn = /^(localhost|127\.0\.0\.1)(:|$)/i.test(address);
  return `${isOwn ? "http" : "https"}://${address}`;
}

/** Asks for the address of the server: by itself while there is none, later from the menu. */
export function ServerDialog() {
  const { bootstrap, onServerRequested, connectToServer } = getDesktopRuntime();
  const [isOpen, setIsOpen] = useState(bootstrap.upstream === null);
  // The known address is only the starting value; after that the field keeps what was typed, also
  // when the dialog is closed and opened again.
  const [address, setAddress] = useState(bootstrap.upstream ?? "");
  const [isConnecting, setIsConnecting] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const input = useRef<HTMLInputElement>(null);
  // The button stands in the footer, outside the form, and submits it through this id.
  const formId = useId();
  useEffect(
    () =>
      onServerRequested(() => {
        // A message from an earlier attempt would otherwise still be there on reopening.
        setError(null);
        setIsOpen(true);
      }),
    [onServerRequested],
  );

  async function connect(event: FormEvent): Promise<void> {
    // Without this the browser would submit the form itself and leave the page.
    event.preventDefault();
    setIsConnecting(true);
    setError(null);
    try {
      // The shell loads this page anew for another server.
      await connectToServer(completeAddress(address.trim()));
      setIsOpen(false);
    } catch (failure) {
      setError(getErrorMessage(failure));
    }
    // Reached after success and failure alike, since the catch block does not throw again; the
    // button is then usable for another try.
    setIsConnecting(false);
  }

  return (
    <DialogRoot open={isOpen} onOpenChange={setIsOpen}>
      <PortalDialogPopup size="medium" title={t("Connect to a server")} initialFocus={input}>
        <DialogBody>
          <form id={formId} onSubmit={connect}>
            <FormFieldGroup>
              <FormField header={t("Server address")} name="address">
                <TextInput
                  ref={input}
                  value={address}
                  onValueChange={setAddress}
                  placeholder="https://"
                  selectOnFocus
                  spellCheck={false}
                  autoComplete="off"
                />
              </FormField>
              {error && <Callout>{error}</Callout>}
            </FormFieldGroup>
          </form>
        </DialogBody>
        <DialogFooter>
          <Button
            type="submit"
            form={formId}
            color="primary"
            text={t("Connect")}
            loading={isConnecting}
            disabled={address.trim() === ""}
          />
        </DialogFooter>
      </PortalDialogPopup>
    </DialogRoot>
  );
}
