/*
 * Draws the account button of the rail and the menu behind it, both from the user in the store.
 * Signing in and out go through the session actions, and the settings open in a dialog through its
 * handle. The settings entry is there in every state, while the entries around it depend on
 * whether the user is signed in and whether the account page is offered.
 */
import { Avatar } from "@base-ui/react/avatar";
import { Menu } from "@base-ui/react/menu";
import { t } from "@sievelab/translations";
import { CircleUserRound, LogIn, LogOut, Settings } from "lucide-react";
import { useContext } from "react";
import { settingsDialogHandle } from "../../connections/index.ts";
import { ShortcutHint, shortcuts } from "../../shortcuts/index.ts";
import { useAppSelector, useSessionActions } from "../../store/index.ts";
import { MenuItem, MenuLinkItem, MenuPopup, MenuSeparator, pageIcons } from "../../ui/index.ts";
import { OfferedPagesContext } from "../offered-pages.ts";
import { RailButton } from "../rail-button.tsx";
import styles from "./account-menu.module.css";

/** The user's picture, or what stands for it. */
function AccountAvatar() {
  // Base UI shows the fallback as long as no picture has loaded, so a missing or failing one
  // leaves the label, or the icon if there is no label either. Signed out, a picture or label
  // still in the store is ignored.
  const { signedIn, avatarUrl, avatarLabel } = useAppSelector(({ user }) => user);
  return (
    <Avatar.Root className={styles.avatar} aria-hidden="true">
      {signedIn && avatarUrl && (
        <Avatar.Image src={avatarUrl} alt="" referrerPolicy="no-referrer" />
      )}
      <Avatar.Fallback>{(signedIn && avatarLabel) || <CircleUserRound />}</Avatar.Fallback>
    </Avatar.Root>
  );
}

/** What concerns the user: the account with its workspaces, and the settings. */
export function AccountMenu() {
  const { signedIn, accountName, email } = useAppSelector(({ user }) => user);
  const { signIn, signOut } = useSessionActions();
  const hasWorkspaces = useContext(OfferedPagesContext).has("account") && signedIn;
  // The first separator needs an entry above it: a signed-in user without the account page starts
  // right at the settings. The button is named by account name, then email, then a general word.
  return (
    <Menu.Root>
      <Menu.Trigger
        render={
          <RailButton label={(signedIn && (accountName || email)) || t("Account")}>
            <AccountAvatar />
          </RailButton>
        }
      />
      <MenuPopup side="right" align="end">
        {!signedIn && (
          <MenuItem icon={LogIn} onClick={() => signIn()}>
            {t("Sign in")}
          </MenuItem>
        )}
        {hasWorkspaces && (
          <MenuLinkItem to="/account/mine" icon={pageIcons.account}>
            {t("My Workspaces")}
          </MenuLinkItem>
        )}
        {(hasWorkspaces || !signedIn) && <MenuSeparator />}
        <MenuItem
          icon={Settings}
          endAdornment={<ShortcutHint shortcut={shortcuts.showSettings} />}
          onClick={() => settingsDialogHandle.openWithPayload(null)}
        >
          {t("Settings")}
        </MenuItem>
        {signedIn && (
          <>
            <MenuSeparator />
            <MenuItem icon={LogOut} onClick={signOut}>
              {t("Sign out")}
            </MenuItem>
          </>
        )}
      </MenuPopup>
    </Menu.Root>
  );
}
