import { type LoaderFunctionArgs, Outlet, useParams } from "react-router";
import { PageLayout } from "../frame/index.ts";
import { getRouterStore, loadQuizTasks, useDocumentTitle } from "../store/index.ts";
import { quizPageDescription } from "./quiz-description.ts";
import { QuizTaskSidebar } from "./quiz-task-sidebar.tsx";

/** Fetches the tasks before any page of the quiz is shown. */
export async function loader({ context }: LoaderFunctionArgs) {
  await loadQuizTasks(getRouterStore(context));
  return null;
}

/** The quiz with its tasks at the side. */
export function Component() {
  const { taskId } = useParams();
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
