export { AssistantLauncherProvider } from "./launching/assistant-launcher-provider.tsx";
export {
  AssistantConfirmDialog,
  AssistantSection,
  NewConversationAction,
  SelectionAssistantPopover,
} from "./lazy-panels.tsx";
