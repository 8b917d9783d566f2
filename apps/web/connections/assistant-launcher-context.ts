import type { AssistantSelection } from "@sievelab/schemas";
import { createContext } from "react";

/** What a new conversation begins with. */
export interface ConversationStart {
  prompt?: string;
  selections?: AssistantSelection[];
  /** The test string to attach. */
  testStringKey?: string | null;
  /** The unit tests to attach. */
  testKeys?: string[];
}

/** Leads to the assistant from anywhere in the editor. `origin` says from where, for the usage figures. */
export interface AssistantLauncher {
  open: (origin: string) => void;
  /** Asks first when there is a conversation already. */
  startConversation: (start: ConversationStart, origin: string) => void;
  /** Attaches a unit test to the next message. */
  attachTest: (testKey: string, origin: string) => void;
}

/** Null where there is no assistant who could answer: then nothing leads to it. */
export const AssistantLauncherContext = createContext<AssistantLauncher | null>(null);
