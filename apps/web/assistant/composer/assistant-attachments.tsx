/*
 * Shows the next message's attachments as chips, next to a paperclip popover for adding more.
 * Removing a chip changes the store, and the chips are drawn anew from the selector, so no copy is
 * kept here. In pipeline mode the popover holds the form for the expected output, otherwise the
 * picker for tests and test strings. Chips and paperclip are disabled while the assistant is
 * thinking.
 */
import { t } from "@sievelab/translations";
import { Paperclip } from "lucide-react";
import { useAppDispatch, useAppSelector, useAppStore } from "../../store/index.ts";
import { IconButton, InfoPopover } from "../../ui/index.ts";
import { selectMessageAttachments } from "../asking/message-attachments.ts";
import { selectAssistantMode, selectAssistantThinking } from "../state/assistant-selectors.ts";
import {
  assistantSelectionRemoved,
  pipelineExpectedOutputChanged,
} from "../state/assistant-slice.ts";
import { AttachmentChips } from "./attachment-chips.tsx";
import { AttachmentPicker } from "./attachment-picker.tsx";
import { ExpectedOutputForm } from "./expected-output-form.tsx";
import { setRegexAttachments } from "./set-regex-attachments.ts";

/** What goes with the next message, and the way to attach more. */
export function AssistantAttachments() {
  const dispatch = useAppDispatch();
  const isPipeline = useAppSelector(selectAssistantMode) === "pipeline";
  const isThinking = useAppSelector(selectAssistantThinking);
  const attachments = useAppSelector(selectMessageAttachments);
  const store = useAppStore();
  return (
    <>
      <AttachmentChips
        attachments={attachments}
        disabled={isThinking}
        onRemove={{
          // Selections have a chip each and go one by one by key.
          selection: (key) => dispatch(assistantSelectionRemoved(key)),
          // One chip stands for all test strings, as for all unit tests, so removing it sets an
          // empty list.
          testStrings: () => setRegexAttachments(store, "testStrings", []),
          tests: () => setRegexAttachments(store, "tests", []),
          expectedOutput: () => dispatch(pipelineExpectedOutputChanged(null)),
        }}
      />
      <InfoPopover
        title={isPipeline ? t("Expected output") : t("Attachments")}
        trigger={
          <IconButton
            variant="ghost"
            icon={Paperclip}
            tooltip={t("Attachments")}
            disabled={isThinking}
          />
        }
      >
        {isPipeline ? <ExpectedOutputForm /> : <AttachmentPicker />}
      </InfoPopover>
    </>
  );
}
