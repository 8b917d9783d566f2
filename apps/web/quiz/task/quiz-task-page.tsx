import { type LoaderFunctionArgs, redirect } from "react-router";
import { getRouterStore, loadQuizTasks } from "../../store/index.ts";
import { useRouteQuizTask } from "../use-quiz-tasks.ts";
import { QuizTaskView } from "./quiz-task-view.tsx";

/** Leads to the introduction where the address names no task. */
export async function loader({ context, params }: LoaderFunctionArgs) {
  const store = getRouterStore(context);
  // Whoever is signed out is on their way to a sign-in, which leads back to this very address.
  if (!store.getState().user.signedIn) return null;
  const taskNumber = Number(params.taskId);
  const tasks = await loadQuizTasks(store);
  return tasks.some((task) => task.taskNumber === taskNumber) ? null : redirect("/quiz");
}

/** One task; another one gets a new page. */
export function Component() {
  const task = useRouteQuizTask();
  return task && <QuizTaskView key={task.taskNumber} task={task} />;
}
