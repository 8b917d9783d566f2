export { quizRoute } from "./quiz-route.ts";
