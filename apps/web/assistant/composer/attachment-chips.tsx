import type { AssistantSelection } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { useNumberFormat } from "../../page/index.ts";
import { PreviewChip, WhitespaceVisualizer } from "../../ui/index.ts";
import styles from "./attachment-chips.module.css";

interface AttachedItem {
  label: string;
  /** In UTF-16 code units. */
  length: number;
}

export interface AttachmentChipsProps {
  selections: readonly AssistantSelection[];
  testStrings: readonly AttachedItem[];
  tests: readonly AttachedItem[];
  expectedOutput: string | null;
  /** Without it the chips can only be looked at. */
  onRemove?: {
    selection: (key: string) => void;
    testStrings: () => void;
    tests: () => void;
    expectedOutput: () => void;
  };
  disabled?: boolean;
}

/** What a message carries, one small thing for each kind. */
export function AttachmentChips({
  selections,
  testStrings,
  tests,
  expectedOutput,
  onRemove,
  disabled,
}: AttachmentChipsProps) {
  const format = useNumberFormat();
  const countCharacters = (length: number) => t("{1} characters", format(length));
  const previewItems = (items: readonly AttachedItem[]) => (
    <ul className={styles.items}>
      {items.map(({ label, length }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two items may have the same label
        <li key={index}>
          <span>{label}</span>
          <span>{countCharacters(length)}</span>
        </li>
      ))}
    </ul>
  );
  return (
    <>
      {selections.map(({ key, name, input, from, to, excerptFrom }) => {
        const label = t("Selection · {1}", name);
        const text = input.slice(from - excerptFrom, to - excerptFrom);
        return (
          <PreviewChip
            key={key}
            text={label}
            disabled={disabled}
            onRemove={onRemove && (() => onRemove.selection(key))}
            preview={
              <>
                <header>{t("{1} · {2} characters", label, format(text.length))}</header>
                <pre className={styles.text}>
                  <WhitespaceVisualizer text={text} mode="standard" />
                </pre>
              </>
            }
          />
        );
      })}
      {testStrings.length > 0 && (
        <PreviewChip
          text={t("Test strings ({1})", format(testStrings.length))}
          disabled={disabled}
          onRemove={onRemove?.testStrings}
          preview={previewItems(testStrings)}
        />
      )}
      {tests.length > 0 && (
        <PreviewChip
          text={t("Unit tests ({1})", format(tests.length))}
          disabled={disabled}
          onRemove={onRemove?.tests}
          preview={previewItems(tests)}
        />
      )}
      {expectedOutput !== null && (
        <PreviewChip
          text={t("Expected output")}
          disabled={disabled}
          onRemove={onRemove?.expectedOutput}
          preview={countCharacters(expectedOutput.length)}
        />
      )}
    </>
  );
}
