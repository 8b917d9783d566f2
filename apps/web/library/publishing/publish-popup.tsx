/*
 * Shows the form that publishes the open workspace, or updates the entry that it already is. The
 * fields show the known texts overlaid with the changes of a draft; an effect copies the draft to
 * a module variable, from which a reopened popup starts again. Submitting sends either the changes
 * alone or the whole workspace with a save code. Success forgets the draft and closes the dialog,
 * while a failure leaves the form open with all that was typed.
 */
import { Dialog } from "@base-ui/react/dialog";
import { type TextKey, t } from "@sievelab/translations";
import { Upload } from "lucide-react";
import { type FormEvent, useEffect, useRef, useState } from "react";
import { isUpstreamLocal, showToast, trackEvent, useNumberFormat } from "../../page/index.ts";
import {
  describeSharedContent,
  detailsApi,
  findReaders,
  getFlushedState,
  getSaveErrorMessage,
  libraryApi,
  selectWorkspaceContent,
  useAppSelector,
  useAppStore,
} from "../../store/index.ts";
import {
  Button,
  DialogBody,
  DialogFooter,
  DialogHeader,
  DialogPopup,
  FormField,
  FormFieldGroup,
  Link,
  TextInput,
  TranslatedText,
  useBusyDialog,
} from "../../ui/index.ts";
import { MarkdownEditor } from "./markdown-editor.tsx";
import { publishDialogHandle } from "./publish-dialog.tsx";
import styles from "./publish-popup.module.css";

/** Both in UTF-16 code units. */
const MAX_LINE_LENGTH = 150;
const MAX_DESCRIPTION_LENGTH = 5000;

interface OperationTexts {
  title: TextKey;
  note: TextKey;
  action: TextKey;
  /** {1} is a link to the entry. */
  done: TextKey;
  failed: TextKey;
}

/** What is said about publishing a copy, and about changing an entry. */
const operations: Record<"submit" | "update", OperationTexts> = {
  submit: {
    title: "Publish to the Community Library",
    note: "Publishing creates a public copy of this workspace for others to find in the Community Library.",
    action: "Publish",
    done: "Your workspace has been published to the Community Library. {1}",
    failed: "Unable to publish your workspace to the Community Library. Please try again.",
  },
  update: {
    title: "Update Community Library Entry",
    note: "This entry is public in the Community Library.",
    action: "Update",
    done: "Your Community Library entry has been updated. {1}",
    failed:
      "There was a problem while trying to update your Community Library entry. Please try again later.",
  },
};

/** For a library that is on this computer only. */
const LOCAL_NOTE: TextKey =
  "Opens on this computer only, while SieveLab is running. To send your work to somebody, save it to a file.";

function tellSuccess(text: TextKey, permalinkFragment: string): void {
  const link = <Link to={`/library/${permalinkFragment}`}>{t("View library entry")}</Link>;
  showToast(<TranslatedText text={text} ph1={link} />, { type: "success", timeout: 0 });
}

/** What was typed for an entry and isn't sent yet. */
interface EntryDraft {
  /** The load of the page's workspace, and the entry that it is, if any. */
  workspace: string;
  /**
   * A field gets its key with the first edit and keeps it, even when the old text is typed again.
   * An empty string is a change like any other.
   */
  changes: Partial<Record<"title" | "author" | "description", string>>;
  /** The answer can get lost after the server has published: until one comes, all attempts are the same. */
  saveCode: string;
}

/** Outlives the dialog: Escape or a click beside it must not cost a long description. */
let keptDraft: EntryDraft | null = null;

/** Publishes the open workspace as a copy, or changes the texts of the entry that it is. */
export function PublishPopup() {
  const store = useAppStore();
  const { permalinkDetails, libraryDetails } = useAppSelector(({ workspace }) => workspace);
  const { isLibraryEntry, isEditable, fragment } = permalinkDetails;
  // An entry that cannot be edited is submitted like any other workspace, as a new copy.
  const operation = isLibraryEntry && isEditable ? "update" : "submit";
  const texts = operations[operation];
  // Author and description are taken over only from an entry that is being updated. For a new copy
  // both start empty, and just the title is suggested.
  const own = operation === "update" ? libraryDetails : null;
  const known = {
    title: libraryDetails.title || permalinkDetails.title || "",
    author: own?.author ?? "",
    description: own?.description ?? "",
  };
  const routeLoadId = useAppSelector(({ regexEditor }) => regexEditor.routeLoadId);
  // Tells whether a kept draft still belongs to what is open: load 3 of the entry "abc" gives "3
  // abc", and of anything else "3 ". The fragment is left out for what is no entry, so a change of
  // it within the same load doesn't cost the draft.
  const workspace = `${routeLoadId} ${isLibraryEntry ? fragment : ""}`;
  // The initializer runs only when the popup mounts. A draft for another workspace is replaced by
  // an empty one with a new save code.
  const [draft, setDraft] = useState<EntryDraft>(() =>
    keptDraft?.workspace === workspace
      ? keptDraft
      : { workspace, changes: {}, saveCode: crypto.randomUUID() },
  );
  // Runs after mounting too, so the save code is kept even before anything is typed.
  useEffect(() => {
    keptDraft = draft;
  }, [draft]);
  const { changes, saveCode } = draft;
  // The changes come last, so a field that was emptied stays empty instead of falling back to the
  // known text.
  const fields = { ...known, ...changes };
  // Matters for an update, where the known texts may already fill both required fields. A new copy
  // has no description at first and needs a change anyway.
  const isChanged = Object.keys(changes).length > 0;
  const [isSending, setIsSending] = useState(false);
  useBusyDialog(isSending);
  const title = useRef<HTMLInputElement>(null);
  // Asked as if it were an entry already, because it will be one after sending.
  const readers = findReaders({ ...permalinkDetails, isLibraryEntry: true }, isUpstreamLocal());
  const content = describeSharedContent(store.getState(), useNumberFormat());

  // Builds on the present state and not on the draft of this render, so that two edits in a row
  // don't undo each other.
  const edit = (name: keyof typeof fields) => (value: string) =>
    setDraft((present) => ({ ...present, changes: { ...present.changes, [name]: value } }));

  /** Gives the fragment of the entry; a refused request is raised. */
  async function send(): Promise<string> {
    const libraryData = { ...fields, author: fields.author || null };
    if (operation === "update" && fragment !== null) {
      // Another window may have changed the rest.
      const { author, ...texts } = changes;
      // An author who wasn't touched is undefined and stays out of the body, while one who was
      // emptied is sent as null: changes of `{ title: "A" }` go out as they are, and `{ author: ""
      // }` becomes `{ author: null }`.
      const body = author === undefined ? texts : { ...texts, author: author || null };
      const change = { permalinkFragment: fragment, body };
      // Without `unwrap` the promise would also resolve for a refused request, and `submit` would
      // announce a success.
      await store.dispatch(detailsApi.endpoints.updateLibraryEntry.initiate(change)).unwrap();
      return fragment;
    }
    // The workspace is read when it is sent, not when the dialog opens, so a second attempt takes
    // its state at that time.
    const workspaceData = selectWorkspaceContent(getFlushedState(store));
    const body = { workspaceData, libraryData, saveCode };
    const request = libraryApi.endpoints.submitLibraryEntry.initiate({ body });
    return (await store.dispatch(request).unwrap()).permalinkFragment;
  }

  /** What may be published already keeps its code, so that it is never published twice. */
  function discard(): void {
    // Written past the state on purpose of order: the effect runs only when `draft` changes, so it
    // doesn't put the old texts back while the dialog closes.
    keptDraft = { ...draft, changes: {} };
  }

  async function submit(event: FormEvent): Promise<void> {
    // Otherwise the browser would submit the form itself and leave the page.
    event.preventDefault();
    trackEvent("library.save_requested", { operation });
    setIsSending(true);
    try {
      const entry = await send();
      // The effect doesn't bring the draft back, as sending changes `isSending` but not `draft`.
      // The next popup to mount finds nothing kept and makes a new save code, so a later
      // publication counts as another one.
      keptDraft = null;
      trackEvent("library.save_completed", { operation });
      tellSuccess(texts.done, entry);
      // `isSending` stays true here, so the form cannot be sent again while the dialog closes.
      publishDialogHandle.close();
    } catch (error) {
      // The draft is left alone, with its save code, so pressing the button again repeats the same
      // attempt.
      trackEvent("library.save_failed", { operation });
      console.warn("Unable to perform action", error);
      showToast(getSaveErrorMessage(error) ?? t(texts.failed), { type: "error" });
      // Only a failure unlocks the form.
      setIsSending(false);
    }
  }

  return (
    <DialogPopup initialFocus={title}>
      <DialogHeader isLoading={isSending}>{t(texts.title)}</DialogHeader>
      <form className={styles.form} onSubmit={submit}>
        <DialogBody>
          <FormFieldGroup>
            <div className={styles.lines}>
              <FormField header={t("Title")} name="title" required>
                <TextInput
                  ref={title}
                  showLengthCounter
                  maxLength={MAX_LINE_LENGTH}
                  placeholder={t("Title of workspace")}
                  // A disabled field loses the keys, which are still wanted here after a failure.
                  readOnly={isSending}
                  value={fields.title}
                  onValueChange={edit("title")}
                />
              </FormField>
              <FormField header={t("Author (optional)")} name="author">
                <TextInput
                  showLengthCounter
                  maxLength={MAX_LINE_LENGTH}
                  placeholder={t("Anonymous")}
                  readOnly={isSending}
                  value={fields.author}
                  onValueChange={edit("author")}
                />
              </FormField>
            </div>
            <FormField header={t("Description")} name="description" disabled={isSending} required>
              <MarkdownEditor
                rows={11}
                showLengthCounter
                maxLength={MAX_DESCRIPTION_LENGTH}
                placeholder={t("Description of workspace")}
                disabled={isSending}
                value={fields.description}
                onValueChange={edit("description")}
              />
            </FormField>
          </FormFieldGroup>
        </DialogBody>
        <DialogFooter
          leading={
            <>
              {t(readers === "computer" ? LOCAL_NOTE : texts.note)}
              {operation === "submit" && content && <p>{content}</p>}
            </>
          }
        >
          <Button
            type="submit"
            color="primary"
            icon={Upload}
            text={t(texts.action)}
            disabled={!isChanged || !fields.title || !fields.description}
            loading={isSending}
          />
          <Dialog.Close
            disabled={isSending}
            onClick={discard}
            render={<Button text={t("Cancel")} />}
          />
        </DialogFooter>
      </form>
    </DialogPopup>
  );
}
