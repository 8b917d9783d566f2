/*
 * Draws the application's main navigation: an icon link for each offered page, then a foot with
 * the update button, the help menu and the account menu. The fixed list of pages sets the order,
 * and a set from the context decides which of them appear. An entry compares its id with the
 * routeId in the route's handle to mark itself as the current page.
 */
import type { RouteId } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import { useContext } from "react";
import { createPath, useLocation } from "react-router";
import { useRouteHandleValue } from "../../store/index.ts";
import { Link, pageIcons, Tooltip } from "../../ui/index.ts";
import { AccountMenu } from "../menus/account-menu.tsx";
import { RailHelpMenu } from "../menus/rail-help-menu.tsx";
import { OfferedPagesContext } from "../offered-pages.ts";
import { railButtonClass } from "../rail-button.tsx";
import { DesktopUpdateButton } from "./desktop-update-button.tsx";
import styles from "./navigation-rail.module.css";

interface RailPage {
  id: RouteId;
  /**
   * Kept as a key because the list is built once, when the module loads; PageEntry translates it
   * while drawing.
   */
  label: TextKey;
  to: string;
  /** Its entry leads to the open workspace while it is shown, and not to a new one. */
  keepsWorkspace?: true;
  /** A line parts it from the entry before. */
  beginsGroup?: true;
}

const pages: readonly RailPage[] = [
  { id: "regex", label: "Regex Editor", to: "/", keepsWorkspace: true },
  { id: "text-pipeline", label: "Text Pipeline", to: "/pipeline", keepsWorkspace: true },
  { id: "library", label: "Library", to: "/library", beginsGroup: true },
  { id: "account", label: "My workspaces", to: "/account/mine" },
  { id: "quiz", label: "Quiz", to: "/quiz" },
];

function PageEntry({ page: { id, label, to, keepsWorkspace, beginsGroup } }: { page: RailPage }) {
  // Needed for entries that keep the workspace: with the regex page current at "/abc?x=1", its
  // link is "/abc?x=1" again, while from another page it is "/".
  const location = useLocation();
  const isCurrent = useRouteHandleValue("routeId") === id;
  const Icon = pageIcons[id];
  const name = t(label);
  return (
    <>
      {beginsGroup && <hr className={styles.divider} />}
      <Tooltip text={name} direction="right">
        <Link
          noTheme
          to={isCurrent && keepsWorkspace ? createPath(location) : to}
          className={railButtonClass}
          aria-label={name}
          aria-current={isCurrent ? "page" : undefined}
        >
          <Icon />
        </Link>
      </Tooltip>
    </>
  );
}

/** The way to all pages of the application, and to what every page offers. */
export function NavigationRail() {
  // The context's default is an empty set, so without a provider the rail shows only its foot.
  const offeredPages = useContext(OfferedPagesContext);
  return (
    <nav className={styles.rail} aria-label={t("Application navigation")}>
      {pages
        .filter(({ id }) => offeredPages.has(id))
        .map((page) => (
          <PageEntry key={page.id} page={page} />
        ))}
      <div className={styles.foot}>
        <DesktopUpdateButton className={railButtonClass} />
        <RailHelpMenu />
        <AccountMenu />
      </div>
    </nav>
  );
}
