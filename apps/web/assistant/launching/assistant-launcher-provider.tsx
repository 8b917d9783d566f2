/*
 * Provides a launcher through context, or null when the assistant cannot be used. It is available
 * when the right panel has an assistant section, the user may ask, and usage data has arrived. The
 * launcher's actions open that section and load the code for conversations and attachments only
 * when they are first needed.
 */
import { type ReactNode, useMemo } from "react";
import { type AssistantLauncher, AssistantLauncherContext } from "../../connections/index.ts";
import { usePanelLayout } from "../../frame/index.ts";
import { holdKeyboard } from "../../shortcuts/index.ts";
import { useAppSelector, useAppStore } from "../../store/index.ts";
import { assistantApi } from "../asking/assistant-endpoints.ts";

/** Leads from everywhere within it to the assistant, while there is one who answers. */
export function AssistantLauncherProvider({ children }: { children: ReactNode }) {
  const store = useAppStore();
  const { sections, openSection } = usePanelLayout().right;
  const isOffered = sections.some(({ key }) => key === "assistant");
  const mayAsk = useAppSelector(
    ({ user, config }) => user.signedIn || config.allowAnonymousAssistantUsage,
  );
  // Not asked for when the other two conditions already rule the assistant out. Until data arrives
  // the launcher stays null.
  const { data: usage } = assistantApi.useGetAssistantUsageQuery(undefined, {
    skip: !mayAsk || !isOffered,
  });
  const isAvailable = isOffered && mayAsk && Boolean(usage);

  // Memoized so that its identity changes only with these dependencies.
  // `SelectionAssistantPopover` has the launcher among its effect's dependencies and would restart
  // its waiting time with each new object.
  const launcher = useMemo(
    (): AssistantLauncher | null =>
      isAvailable
        ? {
            open: (origin) => openSection("assistant", origin),
            async startConversation(start, origin) {
              // The question is typed on while the panel is still coming.
              holdKeyboard();
              // Opened before the import is awaited, so the panel does not wait for that code.
              openSection("assistant", origin);
              const { startConversation } = await import("./start-conversation.ts");
              startConversation(store, start);
            },
            async attachTest(testKey, origin) {
              const { attachTest } = await import("../composer/set-regex-attachments.ts");
              attachTest(store, testKey);
              openSection("assistant", origin);
            },
          }
        : null,
    [isAvailable, openSection, store],
  );
  return <AssistantLauncherContext value={launcher}>{children}</AssistantLauncherContext>;
}
