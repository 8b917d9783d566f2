/*
 * Keeps flags about how the page runs, all off at first: two are only ever switched on by their
 * own actions, while the third follows the session.
 */
import { createSlice } from "@reduxjs/toolkit";
import { sessionUpdated } from "./user-slice.ts";

/** How the page runs; fixed by its surroundings, not by the user. */
interface ConfigState {
  isEmbedded: boolean;
  minimalInterface: boolean;
  allowAnonymousAssistantUsage: boolean;
}

const initialState: ConfigState = {
  isEmbedded: false,
  minimalInterface: false,
  allowAnonymousAssistantUsage: false,
};

const configSlice = createSlice({
  name: "config",
  initialState,
  reducers: {
    embedModeEnabled(state) {
      state.isEmbedded = true;
    },
    minimalInterfaceEnabled(state) {
      state.minimalInterface = true;
    },
  },
  // Taken from the payload at each session update, so a later session can also turn it off again.
  extraReducers: (builder) =>
    builder.addCase(sessionUpdated, (state, { payload }) => {
      state.allowAnonymousAssistantUsage = payload.allowAnonymousAssistantUsage;
    }),
});

export const configReducer = configSlice.reducer;
export const { embedModeEnabled, minimalInterfaceEnabled } = configSlice.actions;
