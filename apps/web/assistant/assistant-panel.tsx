/*
 * Decides what stands in the assistant's place: sign-in, a spinner, the notice of a missing model,
 * the consent notice or the conversation itself. The checks run in that order: usage is requested
 * only for someone who may ask, and consent is looked up only after that, under a key of the
 * present user.
 */
import { useEffect, useState } from "react";
import { localStore, useNewFeatureIndicator } from "../page/index.ts";
import { useAppSelector } from "../store/index.ts";
import { Spinner } from "../ui/index.ts";
import { assistantApi } from "./asking/assistant-endpoints.ts";
import { AssistantConsent, AssistantSignIn } from "./assistant-consent.tsx";
import styles from "./assistant-panel.module.css";
import { AssistantComposer } from "./composer/assistant-composer.tsx";
import { AssistantConversation } from "./conversation/assistant-conversation.tsx";
import { MissingModel } from "./missing-model.tsx";
import { useAllowanceWatch } from "./use-allowance-watch.ts";

/** The conversation over the field for the next question, once everything is there for it. */
export function AssistantPanel() {
  const { markSeen } = useNewFeatureIndicator({ id: "ai-assistant" });
  useEffect(markSeen, [markSeen]);
  useAllowanceWatch();
  const { userId, signedIn } = useAppSelector(({ user }) => user);
  const isOpenToAll = useAppSelector(({ config }) => config.allowAnonymousAssistantUsage);
  const mayAsk = signedIn || isOpenToAll;
  const { data, isLoading, isFetching, refetch } = assistantApi.useGetAssistantUsageQuery(
    undefined,
    { skip: !mayAsk },
  );

  if (!mayAsk) return <AssistantSignIn />;
  if (isLoading) return <Spinner />;
  // Null is the answer that no model is there. After a failed first request data is undefined
  // instead, so the conversation is still shown.
  if (data === null) {
    return <MissingModel isLoading={isFetching} onRetry={refetch} />;
  }
  // The key remounts the conversation when the user changes; otherwise its state would keep the
  // consent of the previous one.
  return <Conversation key={userId} owner={String(userId ?? "anonymous")} />;
}

function Conversation({ owner }: { owner: string }) {
  const storageKey = `ai-assistant-acknowledgement:${owner}`;
  const [hasConsent, setHasConsent] = useState(() => localStore.get(storageKey) === true);
  if (!hasConsent) {
    return (
      <AssistantConsent
        onConsent={() => {
          // The stored value spares this owner the notice on later mounts; the state replaces it
          // now.
          localStore.save(storageKey, true);
          setHasConsent(true);
        }}
      />
    );
  }
  return (
    <div className={styles.panel}>
      <AssistantConversation />
      <AssistantComposer />
    </div>
  );
}
