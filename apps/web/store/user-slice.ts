import { createAction, createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { SessionUser } from "@sievelab/schemas";

/** Who uses the page, and what the backend allows without an account. */
export interface Session {
  user: SessionUser;
  allowAnonymousAssistantUsage: boolean;
}

/** The user of a page without an account. */
export const SIGNED_OUT_USER: SessionUser = {
  userId: null,
  accountName: null,
  email: null,
  avatarLabel: null,
  avatarUrl: null,
  serviceProvider: null,
  isLibraryModerator: false,
  signedIn: false,
};

/** Another person uses the page, or nobody known: what belongs to the one before has to go. */
export const accountChanged = createAction("user/accountChanged");

const userSlice = createSlice({
  name: "user",
  initialState: SIGNED_OUT_USER,
  reducers: {
    /** Replaces the whole user: what the new record lacks is gone, not kept. */
    sessionUpdated: (_, { payload }: PayloadAction<Session>) => payload.user,
  },
});

export const userReducer = userSlice.reducer;
export const { sessionUpdated } = userSlice.actions;
