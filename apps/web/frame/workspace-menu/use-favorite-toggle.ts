import { trackEvent } from "../../page/index.ts";
import { detailsApi, useAppStore, useSessionActions } from "../../store/index.ts";
import { reportChange, type SwitchNews } from "./report-change.tsx";

const FAVORITE: SwitchNews = {
  on: ["Added to favorites", "Workspace {1} is now in your favorites."],
  off: ["Removed from favorites", "Workspace {1} is no longer in your favorites."],
  failed: "Unable to update favorite status",
};

/**
 * Gives what adds a workspace to the user's favourites or takes it out. Whoever has to sign in first
 * wants to add it, whatever that account says of it.
 */
export function useFavoriteToggle(
  permalinkFragment: string,
  isFavorite: boolean,
  path: string,
): () => Promise<void> {
  const { dispatch, getState } = useAppStore();
  const { signIn } = useSessionActions();
  return () => {
    const isAdded = !getState().user.signedIn || !isFavorite;
    trackEvent("account.action", { action: isAdded ? "favorite" : "unfavorite" });
    const change = { permalinkFragment, body: { isFavorite: isAdded } };
    const { favoriteWorkspace } = detailsApi.endpoints;
    return signIn(() =>
      reportChange(path, dispatch(favoriteWorkspace.initiate(change)), FAVORITE, isAdded),
    );
  };
}
