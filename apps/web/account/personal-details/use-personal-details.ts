import { useState } from "react";
import { trackEvent } from "../../page/index.ts";
import { detailsApi } from "../../store/index.ts";

interface PersonalDetails {
  title: string;
  tags: readonly string[];
}

/** Keeps a title and tags while they are edited, and saves them. */
export function usePersonalDetails(permalinkFragment: string, initial: PersonalDetails) {
  const [details, setDetails] = useState(initial);
  const [isChanged, setIsChanged] = useState(false);
  const [setTitle, { isLoading: isSavingTitle }] = detailsApi.useSetWorkspaceTitleMutation();
  const [setTags, { isLoading: isSavingTags }] = detailsApi.useSetWorkspaceTagsMutation();

  function change(edit: Partial<PersonalDetails>): void {
    setDetails((present) => ({ ...present, ...edit }));
    setIsChanged(true);
  }

  return {
    isChanged,
    isSaving: isSavingTitle || isSavingTags,
    /** For the fields. */
    fields: {
      ...details,
      onTitleChange: (title: string) => change({ title }),
      onTagsChange(tags: string[]) {
        trackEvent("account.tags_changed");
        change({ tags });
      },
    },
    /** Sends both, the title first; false when either was refused. */
    async save(): Promise<boolean> {
      trackEvent("account.action", { action: "edit" });
      const title = await setTitle({ permalinkFragment, body: { title: details.title } });
      const tags = await setTags({ permalinkFragment, body: { tags: [...details.tags] } });
      return !title.error && !tags.error;
    },
  };
}
