/*
 * Draws what a message carries as chips, each with a preview of the texts behind it. Every
 * selection gets its own chip, while test strings and unit tests are gathered into one chip per
 * kind with a count. Kinds without content draw nothing. The component keeps no state of its own:
 * removal goes out through the callbacks, and without them the chips are read-only.
 */
import { t } from "@sievelab/translations";
import { useNumberFormat } from "../../page/index.ts";
import { PreviewChip, WhitespaceVisualizer } from "../../ui/index.ts";
import type { MessageAttachments } from "../state/assistant-records.ts";
import styles from "./attachment-chips.module.css";

/**
 * The common form into which test strings and unit tests are brought, so that previewItems can
 * list both; a test string brings one text, a unit test two.
 */
interface AttachedItem {
  label: string | null;
  texts: readonly string[];
}

export interface AttachmentChipsProps {
  attachments: MessageAttachments;
  /** Without it the chips can only be looked at. */
  onRemove?: {
    /**
     * Needs a key because selections are removed singly; the other callbacks drop their whole
     * kind.
     */
    selection: (key: string) => void;
    testStrings: () => void;
    tests: () => void;
    expectedOutput: () => void;
  };
  disabled?: boolean;
}

interface AttachedTextProps {
  /**
   * Cut into three slices that together give the whole text again: with abcdef, from 2 and to 4,
   * cd is marked while ab and ef lie back.
   */
  text: string;
  /** The part that the user has marked, all of it by default; the rest lies back. */
  from?: number;
  /**
   * Exclusive, as in slice, so the default of the text's length marks up to the last character.
   */
  to?: number;
}

/** A text as it is sent, whole. */
function AttachedText({ text, from = 0, to = text.length }: AttachedTextProps) {
  // An empty text, such as a compare string left blank, gets no box; its item still shows the
  // label and the count.
  if (text === "") return null;
  return (
    <pre className={styles.text}>
      <WhitespaceVisualizer text={text.slice(0, from)} mode="standard" />
      <span className={styles.marked}>
        <WhitespaceVisualizer text={text.slice(from, to)} mode="standard" />
      </span>
      <WhitespaceVisualizer text={text.slice(to)} mode="standard" />
    </pre>
  );
}

/** What a message carries, one small thing for each kind, which shows all that is sent of it. */
export function AttachmentChips({
  attachments: { selections, testStrings, tests, expectedOutput },
  onRemove,
  disabled,
}: AttachmentChipsProps) {
  const format = useNumberFormat();
  // Adds up all texts of an item in UTF-16 code units: a test string of 5 and a compare string of
  // 3 show as 8.
  const countCharacters = (...texts: readonly string[]) =>
    t("{1} characters", format(texts.join("").length));
  const previewItems = (items: readonly AttachedItem[]) => (
    <ul className={styles.items}>
      {items.map(({ label, texts }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two items may have the same label
        <li key={index}>
          <header>
            <span>{label}</span>
            <span>{countCharacters(...texts)}</span>
          </header>
          {texts.map((text, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two texts may be the same
            <AttachedText key={place} text={text} />
          ))}
        </li>
      ))}
    </ul>
  );
  return (
    <>
      {selections.map(({ key, name, input, from, to, excerptFrom }) => {
        // The input may be just an excerpt, while from and to count from the same origin as
        // excerptFrom. Subtracting it moves them into the excerpt: 120 to 130 with an excerpt from
        // 100 marks 20 to 30.
        const label = t("Selection · {1}", name);
        return (
          <PreviewChip
            key={key}
            text={label}
            disabled={disabled}
            onRemove={onRemove && (() => onRemove.selection(key))}
            preview={
              <>
                <header>{t("{1} · {2} characters", label, format(input.length))}</header>
                <AttachedText text={input} from={from - excerptFrom} to={to - excerptFrom} />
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
          preview={previewItems(
            testStrings.map(({ attachment: { name, value } }) => ({ label: name, texts: [value] })),
          )}
        />
      )}
      {tests.length > 0 && (
        <PreviewChip
          text={t("Unit tests ({1})", format(tests.length))}
          disabled={disabled}
          onRemove={onRemove?.tests}
          preview={previewItems(
            tests.map(({ attachment: { description, testString, compareString } }) => ({
              label: description,
              texts: [testString, compareString],
            })),
          )}
        />
      )}
      {expectedOutput !== null && (
        <PreviewChip
          text={t("Expected output")}
          disabled={disabled}
          onRemove={onRemove?.expectedOutput}
          preview={
            <>
              <header>{countCharacters(expectedOutput.value)}</header>
              <AttachedText text={expectedOutput.value} />
            </>
          }
        />
      )}
    </>
  );
}
