import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { Theme } from "@sievelab/schemas";
import { defaultPageDescription, defaultPageTitle } from "../page/index.ts";

/** What concerns the page as a whole. */
interface GeneralState {
  /** The title that the page in view gave itself. */
  documentTitle: string | null;
  metaDescription: string;
  /** The theme in force: "auto" has been resolved. */
  currentTheme: Theme;
}

const initialState: GeneralState = {
  documentTitle: defaultPageTitle,
  metaDescription: defaultPageDescription,
  currentTheme: "light",
};

const generalSlice = createSlice({
  name: "general",
  initialState,
  reducers: {
    documentTitleChanged(state, { payload }: PayloadAction<string | null>) {
      state.documentTitle = payload;
    },
    metaDescriptionChanged(state, { payload }: PayloadAction<string>) {
      state.metaDescription = payload;
    },
    currentThemeChanged(state, { payload }: PayloadAction<Theme>) {
      state.currentTheme = payload;
    },
  },
});

export const generalReducer = generalSlice.reducer;
export const { documentTitleChanged, metaDescriptionChanged, currentThemeChanged } =
  generalSlice.actions;
