import { type ComponentProps, lazy, Suspense, useContext } from "react";
import { AssistantLauncherContext } from "../connections/index.ts";
import { LazyPanel } from "../ui/index.ts";
import type { SelectionAssistantPopover as Popover } from "./launching/selection-assistant-popover.tsx";

const loadPanel = async () => (await import("./assistant-panel.tsx")).AssistantPanel;

/** The assistant, for the details panel. */
export function AssistantSection() {
  return <LazyPanel load={loadPanel} componentProps={{}} />;
}

const LazyNewConversationButton = lazy(async () => ({
  default: (await import("./new-conversation-button.tsx")).NewConversationButton,
}));

export function NewConversationAction() {
  return (
    <Suspense>
      <LazyNewConversationButton />
    </Suspense>
  );
}

const LazyPopover = lazy(async () => ({
  default: (await import("./launching/selection-assistant-popover.tsx")).SelectionAssistantPopover,
}));

/** Offers what the assistant can do with a selection, while there is one who answers. */
export function SelectionAssistantPopover({ target }: ComponentProps<typeof Popover>) {
  const launcher = useContext(AssistantLauncherContext);
  return (
    launcher && (
      <Suspense>
        <LazyPopover target={target} />
      </Suspense>
    )
  );
}

const LazyConfirmDialog = lazy(async () => ({
  default: (await import("./launching/confirm-assistant-action.tsx")).AssistantConfirmDialog,
}));

/** Asks before a conversation is thrown away. Once for the page. */
export function AssistantConfirmDialog() {
  const launcher = useContext(AssistantLauncherContext);
  return (
    launcher && (
      <Suspense>
        <LazyConfirmDialog />
      </Suspense>
    )
  );
}
