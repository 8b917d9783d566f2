/*
 * Renders an icon button that starts a new conversation, and nothing while the store holds none to
 * leave.
 */
import { t } from "@sievelab/translations";
import { SquarePen } from "lucide-react";
import { useAppSelector, useAppStore } from "../store/index.ts";
import { IconButton } from "../ui/index.ts";
import { startConversation } from "./launching/start-conversation.ts";
import { selectHasAssistantConversation } from "./state/assistant-selectors.ts";

/** Begins another conversation, while there is one. */
export function NewConversationButton() {
  // The click hands over the store and not a value from this render, so `startConversation` can
  // read the state as it is then.
  const store = useAppStore();
  const hasConversation = useAppSelector(selectHasAssistantConversation);
  return (
    hasConversation && (
      <IconButton
        variant="ghost"
        icon={SquarePen}
        tooltip={t("New conversation")}
        onClick={() => startConversation(store)}
      />
    )
  );
}
