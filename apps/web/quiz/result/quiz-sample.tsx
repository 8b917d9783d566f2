import { t } from "@sievelab/translations";
import { WhitespaceVisualizer } from "../../ui/index.ts";
import styles from "./quiz-sample.module.css";

interface QuizSampleProps {
  /** Null for a group that captured nothing. */
  value: string | null;
  /** Stands for an empty text. */
  emptyMessage?: string;
}

/** A text of a test, in which blanks can be seen. */
export function QuizSample({ value, emptyMessage }: QuizSampleProps) {
  if (value === null) return t("Nothing captured");
  if (value === "") return emptyMessage ?? t("An empty string");
  return (
    <code className={styles.sample}>
      <WhitespaceVisualizer text={value} mode="standard" />
    </code>
  );
}

interface QuizSampleListProps {
  values: readonly (string | null)[];
  emptyMessage: string;
}

/** One sample beneath the other. */
export function QuizSampleList({ values, emptyMessage }: QuizSampleListProps) {
  if (values.length === 0) return emptyMessage;
  return (
    <ul>
      {values.map((value, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the list of one check never changes
        <li key={index}>
          <QuizSample value={value} />
        </li>
      ))}
    </ul>
  );
}
