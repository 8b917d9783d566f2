import { t } from "@sievelab/translations";
import { type LoaderFunctionArgs, redirect } from "react-router";
import { getRouterStore, loadQuizTasks } from "../../store/index.ts";
import { QueryState } from "../../ui/index.ts";
import { useQuizTasks, useRouteQuizTask } from "../use-quiz-tasks.ts";
import { QuizTaskView } from "./quiz-task-view.tsx";

/** Leads to the introduction where the address names no task. */
export async function loader({ context, params }: LoaderFunctionArgs) {
  const taskNumber = Number(params.taskId);
  // Whoever is signed out is on their way to a sign-in, which leads back to this very address.
  const tasks = await loadQuizTasks(getRouterStore(context));
  const isThere = !tasks || tasks.some((task) => task.taskNumber === taskNumber);
  return isThere ? null : redirect("/quiz");
}

/** One task; another one gets a new page. */
export function Component() {
  const task = useRouteQuizTask();
  const query = useQuizTasks();
  if (!task) return <QueryState query={query} problem={t("Unable to load the quiz.")} />;
  return <QuizTaskView key={task.taskNumber} task={task} />;
}
