/*
 * Lists the tasks by difficulty, each as a link with a sign of its progress. The tasks come from
 * the query, the answers in progress from the store, and the two are joined for each link by task
 * number. When the query fails, a disabled row takes the place of the sections and the count.
 */
import type { QuizTask } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { BookOpenText, TriangleAlert } from "lucide-react";
import { NavigationPanel, RunStatusIcon } from "../frame/index.ts";
import { useAppSelector } from "../store/index.ts";
import { NavButton, NavLink, Section } from "../ui/index.ts";
import {
  difficultyLabels,
  getQuizTaskBadge,
  getQuizTaskProgress,
  QUIZ_DIFFICULTIES,
} from "./quiz-progress.ts";
import styles from "./quiz-task-sidebar.module.css";
import { useQuizTasks } from "./use-quiz-tasks.ts";

function TaskLink({ task }: { task: QuizTask }) {
  // The number in the store and the address is taskNumber; index is just the one shown before the
  // title.
  const { taskNumber, index, title, isBestScore } = task;
  const entry = useAppSelector(({ quiz }) => quiz.currentTaskData[taskNumber]);
  // The best score wins over progress, so such a task gets the trophy and not the plain check
  // mark.
  const { icon, label, status } = getQuizTaskBadge(isBestScore, getQuizTaskProgress(task, entry));
  const name = `${index}. ${title}`;
  return (
    <NavLink
      to={`/quiz/${taskNumber}`}
      icon={<RunStatusIcon status={status} icon={icon} />}
      aria-label={`${name} — ${t(label)}`}
    >
      {name}
    </NavLink>
  );
}

/** Leads to every task and says how far the user is. */
export function QuizTaskSidebar() {
  const { data: tasks = [], error } = useQuizTasks();
  // Counts solved tasks alone: an answer that was merely typed changes the sign of its link but
  // not this number.
  const solved = tasks.filter(({ hasSolved }) => hasSolved).length;
  return (
    <NavigationPanel>
      <Section
        header={t("Tasks")}
        headerAdornment={
          !error &&
          tasks.length > 0 && (
            <span className={styles.count}>{t("{1} of {2} completed", solved, tasks.length)}</span>
          )
        }
      >
        <NavLink to="/quiz" icon={<BookOpenText />}>
          {t("Introduction")}
        </NavLink>
        {error && (
          <NavButton disabled icon={<TriangleAlert />}>
            {t("Unable to fetch tasks")}
          </NavButton>
        )}
      </Section>
      {!error &&
        QUIZ_DIFFICULTIES.map((difficulty) => (
          <Section key={difficulty} header={t(difficultyLabels[difficulty])}>
            {tasks
              .filter((task) => task.difficulty === difficulty)
              .map((task) => (
                <TaskLink key={task.taskNumber} task={task} />
              ))}
          </Section>
        ))}
    </NavigationPanel>
  );
}
