/*
 * Ties each account list to its icon, its title and the message for when it is empty. The sidebar
 * takes icon and title for its links; the workspace list takes all three. The record must have an
 * entry for every scope, or it does not compile.
 */
import type { TextKey } from "@sievelab/translations";
import { Heart, Layers } from "lucide-react";
import { LibraryScope } from "../page/index.ts";
import { type IconComponent, pageIcons } from "../ui/index.ts";

interface ScopeTexts {
  icon: IconComponent;
  /**
   * A key, not the finished text: whoever renders it passes it through t().
   */
  title: TextKey;
  /** Said of a list without any workspace. */
  emptyMessage: TextKey;
}

/** The lists of the account as the page offers them. */
export const accountScopes: Record<LibraryScope, ScopeTexts> = {
  [LibraryScope.ALL]: {
    icon: Layers,
    title: "All Workspaces",
    emptyMessage: "You have no other workspaces related to your account.",
  },
  [LibraryScope.MINE]: {
    icon: pageIcons.account,
    title: "My Workspaces",
    emptyMessage: "You have not created any workspaces yet.",
  },
  [LibraryScope.FAVORITES]: {
    icon: Heart,
    title: "My Favorites",
    emptyMessage: "You have not added any workspaces to your favorites yet.",
  },
  [LibraryScope.LIBRARY]: {
    icon: pageIcons.library,
    title: "My Library Entries",
    emptyMessage: "You have no Community Library entries yet.",
  },
};
