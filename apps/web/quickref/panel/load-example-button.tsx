import type { RegexFlavor } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { FileInput } from "lucide-react";
import { normalizeFlags } from "../../engines/index.ts";
import { appEvents, trackEvent } from "../../page/index.ts";
import { useActiveRegexEditor } from "../../store/index.ts";
import { IconButton } from "../../ui/index.ts";
import type { QuickrefExample } from "../content/entry.ts";
import { getPlainText } from "../content/marked-text.ts";
import styles from "./item-popover.module.css";

/** The flags with which an example does in a flavour what it shows. */
export function getExampleFlags({ flags = "" }: QuickrefExample, flavor: RegexFlavor): string {
  // Without "u", it refuses a pattern that could match half a character, such as a dot.
  return normalizeFlags(flavor, flavor === "rust" ? `${flags}u` : flags);
}

interface LoadExampleButtonProps {
  example: QuickrefExample;
  flavor: RegexFlavor;
}

/** Puts an example in the place of the pattern and the test string. */
export function LoadExampleButton({ example, flavor }: LoadExampleButtonProps) {
  const { canEditInput, update } = useActiveRegexEditor();

  function load(): void {
    update({
      regex: example.regex,
      flags: getExampleFlags(example, flavor),
      input: { value: getPlainText(example.testString) },
    });
    appEvents.emit("example:loaded");
    trackEvent("quickref.example_loaded");
  }

  return (
    <IconButton
      variant="ghost"
      icon={FileInput}
      className={styles.load}
      tooltip={t("Load example in editor")}
      disabled={!canEditInput}
      onClick={load}
    />
  );
}
