import { t } from "@sievelab/translations";
import { Paperclip } from "lucide-react";
import { useAppDispatch, useAppSelector, useAppStore } from "../../store/index.ts";
import { IconButton, InfoPopover } from "../../ui/index.ts";
import {
  selectAssistantAttachments,
  selectAssistantMode,
  selectAssistantThinking,
} from "../state/assistant-selectors.ts";
import {
  assistantSelectionRemoved,
  pipelineExpectedOutputChanged,
} from "../state/assistant-slice.ts";
import { AttachmentChips } from "./attachment-chips.tsx";
import { AttachmentPicker } from "./attachment-picker.tsx";
import { getTestLabel, getTestStringLabel } from "./example-labels.ts";
import { ExpectedOutputForm } from "./expected-output-form.tsx";
import { setRegexAttachments } from "./set-regex-attachments.ts";

/** What goes with the next message, and the way to attach more. */
export function AssistantAttachments() {
  const dispatch = useAppDispatch();
  const isPipeline = useAppSelector(selectAssistantMode) === "pipeline";
  const isThinking = useAppSelector(selectAssistantThinking);
  const attached = useAppSelector(selectAssistantAttachments);
  const allTests = useAppSelector(({ unitTests }) => unitTests.tests);
  const allTestStrings = useAppSelector(({ regexEditor }) => regexEditor.testStrings);
  const store = useAppStore();
  return (
    <>
      <AttachmentChips
        selections={attached.selections}
        expectedOutput={attached.expectedOutput}
        testStrings={attached.testStrings.map((item) => ({
          label: getTestStringLabel(item, allTestStrings.indexOf(item)),
          length: item.value?.length ?? 0,
        }))}
        tests={attached.tests.map((test) => ({
          label: getTestLabel(test, allTests.indexOf(test)),
          length: test.testString.length,
        }))}
        disabled={isThinking}
        onRemove={{
          selection: (key) => dispatch(assistantSelectionRemoved(key)),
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
