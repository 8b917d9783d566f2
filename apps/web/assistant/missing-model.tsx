/*
 * Renders an empty state that lists the environment variables to start the application with, and a
 * button to try again. It keeps no state and asks nothing itself: the caller tells through
 * `isLoading` that a try is under way and begins the next one in `onRetry`.
 */
import { t } from "@sievelab/translations";
import { Sparkles } from "lucide-react";
import { EmptyState, RetryButton } from "../ui/index.ts";
import styles from "./missing-model.module.css";

/** What the application has to be started with. */
const settings = [
  "SIEVELAB_ASSISTANT_URL=http://localhost:11434/v1/chat/completions",
  "SIEVELAB_ASSISTANT_MODEL=…",
  "SIEVELAB_ASSISTANT_KEY=…",
];

interface MissingModelProps {
  isLoading: boolean;
  onRetry: () => void;
}

/** Says how the assistant gets a language model that answers. */
export function MissingModel({ isLoading, onRetry }: MissingModelProps) {
  return (
    <EmptyState
      icon={Sparkles}
      actions={<RetryButton variant="ghost" loading={isLoading} onRetry={onRetry} />}
    >
      <p>{t("The assistant has no language model to ask.")}</p>
      <p>
        {t(
          "Start the application with these environment variables. They name the address of a chat-completion service, its model, and the key if it needs one:",
        )}
      </p>
      <pre className={styles.settings}>{settings.join("\n")}</pre>
    </EmptyState>
  );
}
