/*
 * Builds a link that carries a quiz answer and a test string to the editor in its query, and opens
 * it in a new tab.
 */
import type { QuizSolution } from "@sievelab/schemas";
import { buildQueryString, createEditorPath } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { ArrowRight } from "lucide-react";
import { LinkButton } from "../../ui/index.ts";

interface LoadInEditorLinkProps {
  taskType: string;
  answer: QuizSolution;
  /** What the answer is to run on. */
  testString: string;
}

/** Opens the answer in the editor, with the text that caught it. */
export function LoadInEditorLink({ taskType, answer, testString }: LoadInEditorLinkProps) {
  const { regex, flags, delimiter, substitution } = answer;
  // Decides both the mode of the editor and whether the query has a substitution; for other tasks
  // the spread of false adds no key at all.
  const isSubstitution = taskType === "SUB";
  const editorMode = isSubstitution ? "substitution" : "match";
  const query = buildQueryString({
    regex,
    flags,
    delimiter,
    ...(isSubstitution && { substitution }),
    flavor: "pcre2",
    testString,
  });
  return (
    <LinkButton
      variant="text"
      to={createEditorPath({ editorMode, search: query })}
      target="_blank"
      text={t("Load in regex editor")}
      endAdornment={<ArrowRight />}
    />
  );
}
