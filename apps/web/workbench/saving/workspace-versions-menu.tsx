/*
 * Shows the current version on a button and, on request, a submenu of links to all listed
 * versions. A click on the closed menu does not open it but starts a fetch; the list that arrives
 * is itself the open state, and closing the menu throws it away, so each opening asks the server
 * again. Choosing a version records the newest listed one before the link leads on.
 */
import { Menu } from "@base-ui/react/menu";
import type { WorkspaceVersion } from "@sievelab/schemas";
import { createEditorPath } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { History } from "lucide-react";
import { useState } from "react";
import { showToast } from "../../page/index.ts";
import { useAppDispatch, workspaceApi } from "../../store/index.ts";
import { MenuLinkItem, MenuPopup, NavButton, TranslatedText } from "../../ui/index.ts";
import { rememberNewest } from "./known-versions.ts";

interface WorkspaceVersionsMenuProps {
  permalinkFragment: string;
  version: number;
}

/** Leads to the other versions of a saved workspace. It opens once they are known. */
export function WorkspaceVersionsMenu({ permalinkFragment, version }: WorkspaceVersionsMenuProps) {
  const dispatch = useAppDispatch();
  const [versions, setVersions] = useState<WorkspaceVersion[] | null>(null);
  const [isLoading, setIsLoading] = useState(false);

  async function open(): Promise<void> {
    // Kept from before the wait, to tell afterwards whether the focus has moved.
    const button = document.activeElement;
    setIsLoading(true);
    // Others may have saved new ones since.
    const options = { subscribe: false, forceRefetch: true };
    const { getWorkspaceVersions } = workspaceApi.endpoints;
    // Not unwrapped, so a failed request does not throw here: it leaves data undefined, which
    // leads to the toast below, and the loading state ends either way.
    const { data } = await dispatch(getWorkspaceVersions.initiate({ permalinkFragment }, options));
    setIsLoading(false);
    // It would swallow the keys of who writes elsewhere by now.
    const isAwaited = [button, document.body].includes(document.activeElement);
    // Focus on the body means that no other element has taken it, so the menu may still open. With
    // the focus in a text field, for example, the list is dropped silently.
    if (data && isAwaited) setVersions(data.versions);
    if (!data) showToast(t("Unable to fetch versions"), { type: "error" });
  }

  return (
    <Menu.Root
      open={versions !== null}
      onOpenChange={(isOpen) => (isOpen ? void open() : setVersions(null))}
    >
      <Menu.Trigger
        render={
          <NavButton icon={<History />} submenu loading={isLoading}>
            <TranslatedText text="Current Version: {1}" ph1={<strong>{version}</strong>} />
          </NavButton>
        }
      />
      <MenuPopup side="right" align="start">
        {versions?.map((listed) => (
          <MenuLinkItem
            key={listed.version}
            to={createEditorPath({
              permalinkFragment,
              version: listed.version,
              editorMode: listed.preferredEditorMode,
            })}
            onClick={() => rememberNewest(permalinkFragment, versions.at(-1)?.version ?? 0)}
            isActive={listed.version === version}
            disabled={listed.version === version}
          >
            {t("Version {1}", listed.version)}
          </MenuLinkItem>
        ))}
      </MenuPopup>
    </Menu.Root>
  );
}
