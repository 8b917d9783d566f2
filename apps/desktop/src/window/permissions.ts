import type { DesktopHost, HostPage } from "@sievelab/desktop-host";
import { EDITOR_ORIGIN } from "@sievelab/shared";

/** Lets pages of the editor write texts to the clipboard and denies everything else. */
export function registerDesktopPermissions(
  host: DesktopHost,
  isOwnPage: (page: HostPage) => boolean,
): void {
  const isEditorAddress = (address: string) => address.startsWith(`${EDITOR_ORIGIN}/`);
  host.permissions.setRule(
    ({ page, permission, isMainFrame, address }) =>
      permission === "clipboard-sanitized-write" &&
      page !== null &&
      isOwnPage(page) &&
      isEditorAddress(page.address) &&
      isMainFrame &&
      isEditorAddress(address),
  );
}
