/*
 * Draws the account's side panel: links to the lists, the tag filter, and facts about the account
 * with the entry that deletes it. The chosen list lives in the address alone, so the links only
 * navigate and the workspace list follows.
 */
import { t } from "@sievelab/translations";
import { BadgeCheck, Mail } from "lucide-react";
import type { ReactNode } from "react";
import { NavigationPanel } from "../frame/index.ts";
import { LibraryScope, trackEvent } from "../page/index.ts";
import { useAppSelector } from "../store/index.ts";
import { type IconComponent, NavLink, Section } from "../ui/index.ts";
import { accountScopes } from "./account-scopes.ts";
import styles from "./account-sidebar.module.css";
import { AccountTagFilter } from "./account-tag-filter.tsx";
import { DeleteAccountEntry } from "./delete-account-entry.tsx";

/**
 * Sets the order of the links. A scope missing here gets no link, even though accountScopes has
 * texts for it.
 */
const listedScopes = [
  LibraryScope.ALL,
  LibraryScope.MINE,
  LibraryScope.FAVORITES,
  LibraryScope.LIBRARY,
];

function AccountFact({ icon: Icon, children }: { icon: IconComponent; children: ReactNode }) {
  return (
    <p className={styles.fact}>
      <Icon />
      <span>{children}</span>
    </p>
  );
}

/** Chooses the list and its tags, and says whose account this is. */
export function AccountSidebar() {
  // Both facts are optional: without an email or the moderator role, that line is left out.
  const { email, isLibraryModerator } = useAppSelector(({ user }) => user);
  return (
    <NavigationPanel>
      <Section header={t("Workspaces")}>
        {listedScopes.map((scope) => {
          const { icon: Icon, title } = accountScopes[scope];
          // The address has no query, so choosing a list drops the page number and tags of the one
          // before.
          return (
            <NavLink
              key={scope}
              to={`/account/${scope}`}
              icon={<Icon />}
              onClick={() =>
                trackEvent("account.filtered", { filter: "scope", active: true, scope })
              }
            >
              {t(title)}
            </NavLink>
          );
        })}
      </Section>
      <AccountTagFilter />
      <Section header={t("Account")}>
        {email && <AccountFact icon={Mail}>{email}</AccountFact>}
        {isLibraryModerator && (
          <AccountFact icon={BadgeCheck}>{t("Community Moderator")}</AccountFact>
        )}
        <DeleteAccountEntry />
      </Section>
    </NavigationPanel>
  );
}
