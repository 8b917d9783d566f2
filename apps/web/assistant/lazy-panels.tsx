import { type ComponentProps, useContext } from "react";
import { AssistantLauncherContext } from "../connections/index.ts";
import { createLateComponent, createLazyPanel } from "../ui/index.ts";
import type { SelectionAssistantPopover as Popover } from "./launching/selection-assistant-popover.tsx";

/** The assistant, for the details panel. */
export const AssistantSection = createLazyPanel(
  async () => (await import("./assistant-panel.tsx")).AssistantPanel,
);

export const NewConversationAction = createLateComponent(
  async () => (await import("./new-conversation-button.tsx")).NewConversationButton,
);

const LatePopover = createLateComponent(
  async () =>
    (await import("./launching/selection-assistant-popover.tsx")).SelectionAssistantPopover,
  { failure: null },
);

/** Offers what the assistant can do with a selection, while there is one who answers. */
export function SelectionAssistantPopover({ target }: ComponentProps<typeof Popover>) {
  const launcher = useContext(AssistantLauncherContext);
  return launcher && <LatePopover target={target} />;
}

const LateConfirmDialog = createLateComponent(
  async () => (await import("./launching/confirm-assistant-action.tsx")).AssistantConfirmDialog,
);

/** Asks before a conversation is thrown away. Once for the page. */
export function AssistantConfirmDialog() {
  const launcher = useContext(AssistantLauncherContext);
  return launcher && <LateConfirmDialog />;
}
