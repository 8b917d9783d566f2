import { t } from "@sievelab/translations";
import { type FormEvent, type Ref, useId, useRef, useState } from "react";
import {
  Button,
  DialogBody,
  DialogFooter,
  DialogRoot,
  PortalDialogPopup,
  TextInput,
} from "../../ui/index.ts";

interface RenameTarget {
  key: string;
  /** As it is shown, be it a default name or the user's own. */
  name: string;
  customName: string | null;
}

interface RenameFormProps {
  item: RenameTarget;
  input: Ref<HTMLInputElement>;
  maxLength: number;
  onSave: (name: string) => void;
  onCancel: () => void;
}

function RenameForm({ item, input, maxLength, onSave, onCancel }: RenameFormProps) {
  const [text, setText] = useState(item.customName ?? "");
  const formId = useId();
  const name = text.trim();
  // Without a name of its own the item returns to its default name.
  const canSave = name === "" ? item.customName !== null : name !== item.name;

  function handleSubmit(event: FormEvent) {
    event.preventDefault();
    if (canSave) onSave(name);
  }

  return (
    <>
      <DialogBody>
        <form id={formId} onSubmit={handleSubmit}>
          <TextInput
            ref={input}
            aria-label={t("Rename {1}", item.name)}
            value={text}
            onValueChange={setText}
            placeholder={item.customName === null ? item.name : undefined}
            maxLength={maxLength}
            showLengthCounter
            selectOnFocus
            spellCheck={false}
            autoComplete="off"
          />
        </form>
      </DialogBody>
      <DialogFooter>
        <Button type="submit" form={formId} color="primary" text={t("Save")} disabled={!canSave} />
        <Button text={t("Cancel")} onClick={onCancel} />
      </DialogFooter>
    </>
  );
}

interface RenameDialogProps {
  /** Opens the dialog while it is given. */
  item: RenameTarget | null;
  /** In UTF-16 code units. */
  maxLength?: number;
  /** Gets the new name, empty to go back to the default one; null when nothing is to change. */
  onRenameEnd: (key: string, name: string | null) => void;
}

/** Asks for the name of a tab. */
export function RenameDialog({ item, maxLength = 120, onRenameEnd }: RenameDialogProps) {
  // While it closes, the dialog still shows what it was about.
  const [shown, setShown] = useState(item);
  if (item && item !== shown) setShown(item);
  const input = useRef<HTMLInputElement>(null);
  if (!shown) return null;
  const cancel = () => onRenameEnd(shown.key, null);
  return (
    <DialogRoot
      open={item !== null}
      onOpenChange={(open) => {
        if (!open) cancel();
      }}
    >
      <PortalDialogPopup size="medium" title={t("Rename {1}", shown.name)} initialFocus={input}>
        <RenameForm
          key={shown.key}
          item={shown}
          input={input}
          maxLength={maxLength}
          onSave={(name) => onRenameEnd(shown.key, name)}
          onCancel={cancel}
        />
      </PortalDialogPopup>
    </DialogRoot>
  );
}
