/*
 * Holds the edits to a title and tags apart from the values they started from, and sends just the
 * touched ones. The fields show the starting values overlaid with the edits.
 */
import { useState } from "react";
import { trackEvent } from "../../page/index.ts";
import { detailsApi } from "../../store/index.ts";

interface PersonalDetails {
  title: string;
  tags: readonly string[];
}

/** Keeps a title and tags while they are edited, and saves them. */
export function usePersonalDetails(permalinkFragment: string, initial: PersonalDetails) {
  const [saved] = useState(initial);
  // A key is present once its field was touched, so typing the old title back still counts as a
  // change.
  const [changes, setChanges] = useState<Partial<PersonalDetails>>({});
  const [setTitle, { isLoading: isSavingTitle }] = detailsApi.useSetWorkspaceTitleMutation();
  const [setTags, { isLoading: isSavingTags }] = detailsApi.useSetWorkspaceTagsMutation();

  function change(edit: Partial<PersonalDetails>): void {
    setChanges((present) => ({ ...present, ...edit }));
  }

  return {
    isChanged: Object.keys(changes).length > 0,
    isSaving: isSavingTitle || isSavingTags,
    /** For the fields. */
    fields: {
      ...saved,
      ...changes,
      onTitleChange: (title: string) => change({ title }),
      onTagsChange(tags: string[]) {
        trackEvent("account.tags_changed");
        change({ tags });
      },
    },
    /** Sends what was changed here, the title first; false when either was refused. */
    async save(): Promise<boolean> {
      trackEvent("account.action", { action: "edit" });
      const { title, tags } = changes;
      // An empty title or an empty list of tags is sent, since clearing is a change too. A refused
      // title does not keep the tags from being sent. An untouched field leaves null or undefined,
      // which counts as no error.
      const answers = [
        title === undefined ? null : await setTitle({ permalinkFragment, body: { title } }),
        tags &&
          (await setTags({ permalinkFragment, body: { tags: [...tags] }, known: [...saved.tags] })),
      ];
      return !answers.some((answer) => answer?.error);
    },
  };
}
