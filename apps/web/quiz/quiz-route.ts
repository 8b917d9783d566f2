import type { RouteObject } from "react-router";
import type { RouteHandle } from "../store/index.ts";

/** The quiz: its introduction, and one page for each task. Only for who is signed in. */
export const quizRoute: RouteObject = {
  path: "quiz",
  handle: { routeId: "quiz", rightSidebar: false } satisfies RouteHandle,
  lazy: () => import("./quiz-layout.tsx"),
  children: [
    { index: true, lazy: () => import("./quiz-intro-page.tsx") },
    {
      path: ":taskId/*",
      handle: { rightSidebar: "quiz", editorRegexSource: "quiz" } satisfies RouteHandle,
      lazy: () => import("./task/quiz-task-page.tsx"),
    },
  ],
};
