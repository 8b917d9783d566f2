/*
 * Lets the user write the output that the pipeline should produce and attaches it to the next
 * message. The text stays a local draft until the button is pressed; then it is checked against
 * the attachment limits together with the selections, and either stored or refused with a warning.
 */
import { Popover } from "@base-ui/react/popover";
import { t } from "@sievelab/translations";
import { useState } from "react";
import { createRandomKey, showToast } from "../../page/index.ts";
import { useAppSelector, useAppStore } from "../../store/index.ts";
import { Button, TextArea } from "../../ui/index.ts";
import { selectAssistant, selectAssistantThinking } from "../state/assistant-selectors.ts";
import { pipelineExpectedOutputChanged } from "../state/assistant-slice.ts";
import { getAttachmentLimitMessage } from "../state/attachment-limits.ts";
import styles from "./expected-output-form.module.css";

/** Takes what the pipeline should make of its whole input. */
export function ExpectedOutputForm() {
  const store = useAppStore();
  const attached = useAppSelector((state) => selectAssistant(state).pipeline.expectedOutput);
  const isThinking = useAppSelector(selectAssistantThinking);
  // The attached value only fills the first render; later changes in the store do not overwrite
  // the draft.
  const [value, setValue] = useState(attached?.value ?? "");

  function attach(): boolean {
    // Read from the store at the moment of the click, so the limit is judged by the current
    // selections.
    const { selections } = selectAssistant(store.getState());
    const limitMessage = getAttachmentLimitMessage({ selections, expectedOutput: value });
    if (limitMessage) showToast(limitMessage, { type: "warning" });
    else store.dispatch(pipelineExpectedOutputChanged({ id: createRandomKey(), value }));
    return limitMessage === null;
  }

  return (
    <div className={styles.form}>
      <TextArea
        rows={4}
        codeInput
        aria-label={t("Expected output")}
        placeholder={t("Expected output")}
        value={value}
        onValueChange={setValue}
        disabled={isThinking}
      />
      <Popover.Close
        render={
          <Button
            color="primary"
            text={attached ? t("Update") : t("Attach")}
            disabled={isThinking}
          />
        }
        onClick={(event) => {
          // The button closes the popover by default; preventing that after a refusal keeps the
          // draft open for shortening.
          if (!attach()) event.preventBaseUIHandler();
        }}
      />
    </div>
  );
}
