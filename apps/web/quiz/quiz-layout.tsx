/*
 * Wraps the pages of the quiz in a layout with the task list at the side, after its loader has
 * fetched the tasks and then restored the answers.
 */
import { useEffect } from "react";
import { type LoaderFunctionArgs, Outlet, useParams } from "react-router";
import { PageLayout } from "../frame/index.ts";
import {
  getRouterStore,
  keepQuizAnswers,
  loadQuizTasks,
  restoreQuizAnswers,
  useAppStore,
  useDocumentTitle,
} from "../store/index.ts";
import { quizPageDescription } from "./quiz-description.ts";
import { QuizTaskSidebar } from "./quiz-task-sidebar.tsx";

/** Fetches the tasks before any page of the quiz is shown. */
export async function loader({ context }: LoaderFunctionArgs) {
  const store = getRouterStore(context);
  // Awaited first, so the answers are restored after the tasks have been requested and the wait is
  // over.
  await loadQuizTasks(store);
  restoreQuizAnswers(store);
  return null;
}

/** The quiz with its tasks at the side. */
export function Component() {
  const { taskId } = useParams();
  const store = useAppStore();
  useEffect(() => keepQuizAnswers(store), [store]);
  // A task page has a taskId, so this title is switched off there.
  useDocumentTitle({
    title: "Regex Quiz",
    description: quizPageDescription,
    enabled: taskId === undefined,
  });
  return (
    <PageLayout sidebar={<QuizTaskSidebar />}>
      <Outlet />
    </PageLayout>
  );
}
