import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { QuizSolution } from "@sievelab/schemas";
import { sessionUpdated } from "../user-slice.ts";

/** What the user changed of an answer on this page, sent or not. */
export type QuizTaskEntry = Partial<QuizSolution>;

interface QuizState {
  /** By task number. */
  currentTaskData: Record<number, QuizTaskEntry>;
}

const initialState: QuizState = { currentTaskData: {} };

const quizSlice = createSlice({
  name: "quiz",
  initialState,
  reducers: {
    /** Lays the given fields over what the user changed of the answer before. */
    quizLatestEntryModified(
      { currentTaskData },
      { payload }: PayloadAction<QuizTaskEntry & { taskNumber: number }>,
    ) {
      const { taskNumber, ...fields } = payload;
      currentTaskData[taskNumber] = { ...currentTaskData[taskNumber], ...fields };
    },
  },
  extraReducers: (builder) => {
    // The answers are those of whoever was signed in.
    builder.addCase(sessionUpdated, (state, { payload }) =>
      payload.user.signedIn ? state : initialState,
    );
  },
});

export const quizReducer = quizSlice.reducer;
export const { quizLatestEntryModified } = quizSlice.actions;
