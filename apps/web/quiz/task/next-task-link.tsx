import { t } from "@sievelab/translations";
import { ArrowRight } from "lucide-react";
import { trackEvent } from "../../page/index.ts";
import { LinkButton } from "../../ui/index.ts";
import { useQuizTasks } from "../use-quiz-tasks.ts";

interface NextTaskLinkProps {
  /** The present task. */
  taskNumber: number;
  color?: "primary" | "secondary";
}

/** Leads to the first other task that is not solved, if there is one. */
export function NextTaskLink({ taskNumber, color = "primary" }: NextTaskLinkProps) {
  const { data: tasks = [] } = useQuizTasks();
  const next = tasks.find((task) => !task.hasSolved && task.taskNumber !== taskNumber);
  if (!next) return null;
  return (
    <LinkButton
      color={color}
      to={`/quiz/${next.taskNumber}`}
      text={t("Next task")}
      endAdornment={<ArrowRight />}
      onClick={() => trackEvent("quiz.next_clicked", { task: next.taskNumber })}
    />
  );
}
