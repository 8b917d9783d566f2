export { accountApi } from "./account-endpoints.ts";
export { api } from "./api.ts";
export { getErrorStatus } from "./api-error.ts";
export { detailsApi } from "./detail-changes.ts";
export { refetchWorkspace } from "./follow-ups.ts";
export { type LibraryQuery, libraryApi } from "./library-endpoints.ts";
export { quizApi } from "./quiz-endpoints.ts";
export { redosApi } from "./redos-analysis.ts";
export { workspaceApi } from "./workspace-endpoints.ts";
