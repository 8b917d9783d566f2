import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { type EditorTexts, pickEditorTexts, type TestString } from "@sievelab/schemas";
import { shallowEqual } from "react-redux";
import { normalizeDelimiter, normalizeFlags } from "../../engines/index.ts";
import { reorderByKeys, withNewKey } from "../../page/index.ts";
import { isSameRegex, selectedRegexTokenChanged } from "../active-regex/regex-source.ts";
import { getWritten, readInFlavor } from "../active-regex/written-pattern.ts";
import { workspaceClosed, workspaceLoaded } from "../workspace/workspace-actions.ts";
import {
  applyRegexChange,
  createRegexEditorState,
  createTestString,
  hasSameReplacements,
  type RegexEditorState,
} from "./regex-editor-state.ts";
import type { RegexParseSummary } from "./regex-parse-summary.ts";

/** Texts for the flavour in view, and those of another flavour that they were made from. */
export type ConvertedTexts = EditorTexts & Pick<RegexEditorState, "written">;

const regexEditorSlice = createSlice({
  name: "regexEditor",
  initialState: () => createRegexEditorState(),
  reducers: {
    regexStringChanged(state, { payload }: PayloadAction<string>) {
      applyRegexChange(state, { regex: payload });
    },

    /**
     * Keeps the flags that mean the same in both flavours; the others wait for a flavour that has them. What
     * comes back untouched is again what it was, also when it was converted on the way.
     */
    regexFlavorChanged(state, { payload }: PayloadAction<RegexFlavor>) {
      if (payload === state.flavor) return;
      const present = pickEditorTexts(state);
      const start = getStart(state);
      if (start?.flavor === payload) {
        writeTexts(state, start);
        state.written = start;
        return;
      }
      const written = getWritten(present, state.written);
      const { substString, extractionString } = present;
      // A replacement that was typed meanwhile is written in the present flavour. Only the one that the pattern
      // was written in takes it as it stands; for any other, the whole would have to be converted from here.
      const isLook = written.flavor === payload || hasSameReplacements(written, present);
      state.written = isLook ? { ...written, substString, extractionString } : present;
      applyRegexChange(state, readInFlavor(state.written, payload));
      state.journey = { start: start ?? state.written, now: pickEditorTexts(state) };
    },

    /** Puts converted texts in the place of the present ones, or takes them back again. */
    textsConverted(state, { payload: { written, ...texts } }: PayloadAction<ConvertedTexts>) {
      state.journey = { start: getStart(state) ?? pickEditorTexts(state), now: texts };
      writeTexts(state, texts);
      state.written = written;
    },

    regexFlagsChanged(state, { payload }: PayloadAction<string>) {
      applyRegexChange(state, { flags: normalizeFlags(state.flavor, payload) });
    },

    regexDelimiterChanged(state, { payload }: PayloadAction<string>) {
      applyRegexChange(state, { delimiter: normalizeDelimiter(state.flavor, payload) });
    },

    regexParsingStarted({ parserState }) {
      parserState.isParsing = true;
      parserState.hasParsed = false;
    },

    /** Brings a parse together with the text it describes, so that both change at once. */
    regexParsed(state, { payload }: PayloadAction<RegexParseSummary>) {
      applyRegexChange(state, { regex: payload.regex });
      if (isSameRegex(payload, state)) {
        state.parserState = { result: payload, isParsing: false, hasParsed: true };
      } else {
        state.parserState.hasParsed = false;
      }
    },

    substStringChanged(state, { payload }: PayloadAction<string>) {
      state.substString = payload;
    },

    extractionStringChanged(state, { payload }: PayloadAction<string>) {
      state.extractionString = payload;
    },

    /** Writes a test string, the selected one when no key is given. */
    testStringChanged(
      state,
      { payload }: PayloadAction<{ testStringKey?: string; value: string | null }>,
    ) {
      const { testStringKey = state.selectedTestStringKey, value } = payload;
      const testString = findTestString(state, testStringKey);
      if (testString) testString.value = value;
    },

    additionalTestStringAdded: {
      reducer(state, { payload }: PayloadAction<TestString>) {
        state.testStrings.push(payload);
        state.selectedTestStringKey = payload.key;
      },
      prepare: () => ({ payload: createTestString() }),
    },

    /** Appends test strings and selects the last of them. */
    testStringsLoaded: {
      reducer(state, { payload }: PayloadAction<TestString[]>) {
        const last = payload.at(-1);
        if (!last) return;
        // The empty one that a workspace begins with makes room.
        const [first, ...others] = state.testStrings;
        const isUnused = !first?.value && !first?.name && others.length === 0;
        state.testStrings = [...(isUnused ? [] : state.testStrings), ...payload];
        state.selectedTestStringKey = last.key;
      },
      prepare: (loaded: Pick<TestString, "name" | "value">[]) => ({
        payload: loaded.map(({ name, value }) => withNewKey({ name, value, disabled: false })),
      }),
    },

    testStringSelected(state, { payload }: PayloadAction<string>) {
      state.selectedTestStringKey = payload;
    },

    /** Removes a test string, but never the only one; its neighbour takes over the selection. */
    testStringRemoved(state, { payload: key }: PayloadAction<string>) {
      const { testStrings } = state;
      const index = testStrings.findIndex((testString) => testString.key === key);
      if (index === -1 || testStrings.length === 1) return;
      testStrings.splice(index, 1);
      if (state.selectedTestStringKey === key) {
        state.selectedTestStringKey = (testStrings[index] ?? testStrings.at(-1)!).key;
      }
    },

    testStringsReordered(state, { payload: keys }: PayloadAction<string[]>) {
      state.testStrings = reorderByKeys(state.testStrings, keys);
    },

    testStringRenamed(
      state,
      { payload }: PayloadAction<{ testStringKey: string; name: string | null }>,
    ) {
      const testString = findTestString(state, payload.testStringKey);
      if (testString) testString.name = payload.name?.trim() || null;
    },

    testStringDisabledChanged(
      state,
      { payload }: PayloadAction<{ testStringKey: string; disabled: boolean }>,
    ) {
      const testString = findTestString(state, payload.testStringKey);
      if (testString) testString.disabled = payload.disabled;
    },
  },
  extraReducers: (builder) =>
    builder
      .addCase(selectedRegexTokenChanged, (state, { payload: { regexSource, tokenId } }) => {
        if (regexSource.kind === "regex-editor" && regexSource.routeLoadId === state.routeLoadId) {
          state.selectedRegexTokenId = tokenId;
        }
      })
      .addCase(workspaceLoaded, (state, { payload }) => ({
        ...payload.regexEditor,
        routeLoadId: state.routeLoadId + 1,
      }))
      .addCase(workspaceClosed, (state) => ({
        ...createRegexEditorState(),
        routeLoadId: state.routeLoadId + 1,
      })),
});

/** What the texts were before their flavour was changed, if nothing else was changed since. */
function getStart(state: RegexEditorState): EditorTexts | undefined {
  const { journey } = state;
  return journey && shallowEqual(journey.now, pickEditorTexts(state)) ? journey.start : undefined;
}

function writeTexts(state: RegexEditorState, texts: EditorTexts): void {
  const { substString, extractionString, ...pattern } = texts;
  applyRegexChange(state, pattern);
  Object.assign(state, { substString, extractionString });
}

function findTestString({ testStrings }: RegexEditorState, key: string): TestString | undefined {
  return testStrings.find((testString) => testString.key === key);
}

export const regexEditorReducer = regexEditorSlice.reducer;

export const {
  regexStringChanged,
  regexFlavorChanged,
  regexFlagsChanged,
  regexDelimiterChanged,
  regexParsingStarted,
  regexParsed,
  substStringChanged,
  extractionStringChanged,
  textsConverted,
  testStringChanged,
  additionalTestStringAdded,
  testStringsLoaded,
  testStringSelected,
  testStringRemoved,
  testStringsReordered,
  testStringRenamed,
  testStringDisabledChanged,
} = regexEditorSlice.actions;
