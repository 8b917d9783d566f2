/*
 * Draws a heart button that mirrors isFavorite and leaves each press to useFavoriteToggle, which
 * sends the request and has the outcome told. It keeps no pressed state of its own, so the heart
 * changes only when the parent passes a new isFavorite.
 */
import { Toggle } from "@base-ui/react/toggle";
import { createEditorPath, type EditorMode } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { Heart } from "lucide-react";
import { IconButton } from "../../ui/index.ts";
import styles from "./favorite-toggle-button.module.css";
import { useFavoriteToggle } from "./use-favorite-toggle.ts";

interface FavoriteToggleButtonProps {
  permalinkFragment: string;
  isFavorite: boolean;
  /** The mode in which the workspace opens. */
  editorMode: EditorMode;
}

/** Takes a workspace into the user's favourites, or out of them. */
export function FavoriteToggleButton({
  permalinkFragment,
  isFavorite,
  editorMode,
}: FavoriteToggleButtonProps) {
  const path = createEditorPath({ permalinkFragment, version: "latest", editorMode });
  // The hook takes no notice of the new pressed value. It goes by isFavorite and the sign-in
  // state, so a press by somebody signed out adds the workspace.
  const toggleFavorite = useFavoriteToggle(permalinkFragment, isFavorite, path);
  return (
    <Toggle
      pressed={isFavorite}
      onPressedChange={toggleFavorite}
      render={
        <IconButton
          variant="ghost"
          icon={Heart}
          className={styles.favorite}
          tooltip={isFavorite ? t("Remove from Favorites") : t("Add to Favorites")}
        />
      }
    />
  );
}
