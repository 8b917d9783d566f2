import { t } from "@sievelab/translations";
import { useContext } from "react";
import { AssistantLauncherContext, regexDebuggerDialogHandle } from "../connections/index.ts";
import {
  getFlushedState,
  selectSelectedTestString,
  useAppStore,
  useEditorCapability,
} from "../store/index.ts";
import { Button, TranslatedText } from "../ui/index.ts";

interface MatchHelpLinksProps {
  /** What the user would ask the assistant, translated. */
  prompt: string;
  /** Says for the usage figures what the user needed help with. */
  source: string;
  showDebugger?: boolean;
}

/** Offers what helps to find out why a pattern does not do what it should. */
export function MatchHelpLinks({ prompt, source, showDebugger = false }: MatchHelpLinksProps) {
  const store = useAppStore();
  const launcher = useContext(AssistantLauncherContext);
  const { status } = useEditorCapability("regex-debugger", "contextual");

  function askAssistant(): void {
    const { key, value, disabled } = selectSelectedTestString(getFlushedState(store));
    const testStringKey = disabled || !value ? null : key;
    launcher?.startConversation({ prompt, testStringKey }, source);
  }

  const debuggerButton = showDebugger && status === "available" && (
    <Button
      variant="text"
      text={t("Debug this regex")}
      onClick={() => regexDebuggerDialogHandle.openWithPayload({ testId: null })}
    />
  );
  const assistantButton = launcher && (
    <Button variant="text" text={t("Ask AI Assistant")} onClick={askAssistant} />
  );
  return debuggerButton && assistantButton ? (
    <TranslatedText text="{1} or {2}" ph1={debuggerButton} ph2={assistantButton} />
  ) : (
    debuggerButton || assistantButton
  );
}
