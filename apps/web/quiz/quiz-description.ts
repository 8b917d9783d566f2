/** Describes the quiz to whoever reads the page without looking at it; never translated. */
export const quizPageDescription = "Regex tasks from easy to hard, scored by length.";
