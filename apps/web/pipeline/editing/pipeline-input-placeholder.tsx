/*
 * Draws the hint for an empty input: how to bring in text, and an offer to let the assistant build
 * the pipeline. Each button stands in for {1} in its sentence, so a translation can place it where
 * its grammar wants it.
 */
import { t } from "@sievelab/translations";
import { useContext } from "react";
import { AssistantLauncherContext } from "../../connections/index.ts";
import { BrowseFilesButton } from "../../editor/files/index.ts";
import { Button, TranslatedText } from "../../ui/index.ts";
import styles from "./pipeline-input-editor.module.css";

/** Says how the text gets into an empty input. */
export function PipelineInputPlaceholder() {
  // Without a launcher the second sentence is left out, as its button would have nothing to open.
  const launcher = useContext(AssistantLauncherContext);
  return (
    <div className={styles.placeholder}>
      <TranslatedText
        text="Paste text here, drop files, or {1}."
        ph1={<BrowseFilesButton label={t("browse files")} />}
      />
      {launcher && (
        <TranslatedText
          text="Describe what you need and let {1} build the pipeline for you."
          ph1={
            <Button
              variant="text"
              text={t("AI Assistant")}
              onClick={() => launcher.open("pipeline-placeholder")}
            />
          }
        />
      )}
    </div>
  );
}
