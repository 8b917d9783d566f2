/*
 * Shows the balance of an entry's votes between two toggles, and sends a press on them as the
 * user's vote. Which toggle is pressed is not kept here but follows from `userVote`, so it changes
 * with the data of the entry. The vote is sent at once for a signed-in user, and is otherwise
 * handed to the sign-in as what to do next.
 */
import { Toggle } from "@base-ui/react/toggle";
import { ToggleGroup } from "@base-ui/react/toggle-group";
import type { LibraryEntry, Vote } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { ArrowBigDown, ArrowBigUp } from "lucide-react";
import { trackEvent } from "../page/index.ts";
import { detailsApi, useAppStore, useSessionActions } from "../store/index.ts";
import { joinClasses, Tooltip } from "../ui/index.ts";
import styles from "./vote-control.module.css";

/** What the toggles stand for. */
const votes: Record<string, Vote> = { up: 1, down: -1 };

interface VoteControlProps
  extends Pick<LibraryEntry, "permalinkFragment" | "upvotes" | "downvotes" | "userVote" | "score"> {
  className?: string;
}

/** The votes for an entry, and the user's own. */
export function VoteControl({
  permalinkFragment,
  upvotes,
  downvotes,
  userVote,
  score,
  className,
}: VoteControlProps) {
  const { dispatch, getState } = useAppStore();
  const { signIn } = useSessionActions();
  // Rounds to a tenth of a percent: 0.8567 becomes 857 and then 85.7.
  const percentage = Math.round(score * 1000) / 10;
  const counts = t(
    "{1} upvotes, {2} downvotes (score {3}%)",
    Math.round(upvotes),
    Math.round(downvotes),
    percentage,
  );

  // The group reports the pressed toggles as a list. Pressing the active one again empties it, so
  // `chosen` becomes "clear", which `votes` doesn't know, and 0 is sent to take the vote back.
  function changeVote([chosen = "clear"]: string[]): void {
    trackEvent("library.vote_clicked", { vote: chosen });
    const body = { vote: votes[chosen] ?? 0 };
    const send = () =>
      dispatch(detailsApi.endpoints.voteLibraryEntry.initiate({ permalinkFragment, body }));
    // A refused vote is simply taken back; who has just signed in for it hears why.
    if (getState().user.signedIn) void send();
    else void signIn(() => send().unwrap());
  }

  // The group's value is the list of names whose vote equals `userVote`: 1 gives "up" alone, and 0
  // gives an empty list with neither toggle pressed.
  return (
    <Tooltip text={counts} multiline>
      <ToggleGroup
        aria-label={t("Vote")}
        className={joinClasses(styles.votes, className)}
        value={Object.keys(votes).filter((name) => votes[name] === userVote)}
        onValueChange={changeVote}
      >
        <Toggle value="up" aria-label={t("Upvote")} className={styles.vote}>
          <ArrowBigUp />
        </Toggle>
        <span role="img" aria-label={counts}>
          {Math.round(upvotes - downvotes)}
        </span>
        <Toggle value="down" aria-label={t("Downvote")} className={styles.vote}>
          <ArrowBigDown />
        </Toggle>
      </ToggleGroup>
    </Tooltip>
  );
}
