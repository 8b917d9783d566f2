/*
 * Draws the two screens that can stand in for the conversation: the notice to accept, and the way
 * to sign in. Both hand the decision on, through a callback or a session action, and store nothing
 * themselves. The notice also passes the keyboard along: it takes over a hold that is pending when
 * it appears, and starts a new one when it is accepted.
 */
import { t } from "@sievelab/translations";
import { Sparkles } from "lucide-react";
import { useEffect, useRef } from "react";
import { trackEvent } from "../page/index.ts";
import { endHold, holdKeyboard, isKeyboardHeld } from "../shortcuts/index.ts";
import { useAppSelector, useSessionActions } from "../store/index.ts";
import { Button, EmptyState } from "../ui/index.ts";
import styles from "./assistant-panel.module.css";
import { DocumentedHint } from "./documented-hint.tsx";
import { selectAssistantMode } from "./state/assistant-selectors.ts";

/** Says what the assistant sends to whom, before the first question. */
export function AssistantConsent({ onConsent }: { onConsent: () => void }) {
  const mode = useAppSelector(selectAssistantMode);
  const notice = useRef<HTMLParagraphElement>(null);
  useEffect(() => {
    // Without a pending hold the focus stays where it is, so merely showing the notice does not
    // pull it away.
    if (!isKeyboardHeld()) return;
    // A question that is typed already must not land in a text.
    notice.current?.focus();
    // The hold ends only after the paragraph was given the focus, which its tabIndex of -1 makes
    // possible.
    endHold();
  }, []);
  return (
    <EmptyState
      icon={Sparkles}
      actions={
        <Button
          color="primary"
          text={t("I understand")}
          onClick={() => {
            trackEvent("assistant.acknowledged", { feature: "ai-assistant", workspace: mode });
            // Comes before onConsent, because that makes the panel replace this screen and its
            // button.
            holdKeyboard();
            onConsent();
          }}
        />
      }
    >
      <p ref={notice} tabIndex={-1} className={styles.notice}>
        {t("AI Assistant sends your messages and editor context to a third-party AI service.")}
      </p>
      <p>
        {t(
          "Input text is shared only through attachments or included unit tests. Avoid sharing sensitive data.",
        )}
      </p>
      <DocumentedHint
        text="AI can be wrong. Review suggestions before applying them. See the {1} for details."
        textWithoutLink="AI can be wrong. Review suggestions before applying them."
      />
    </EmptyState>
  );
}

/** Leads to the account without which nothing can be asked. */
export function AssistantSignIn() {
  const { signIn } = useSessionActions();
  return (
    <EmptyState
      icon={Sparkles}
      actions={
        <Button color="primary" text={t("Sign in to use AI")} onClick={() => void signIn()} />
      }
    />
  );
}
