/*
 * Keeps the identity, baseline, rights and details of the open workspace in step with files and
 * the backend. Plain actions set them after a save or a detachment, while matchers watch RTK Query
 * requests and write their outcome in. An answer may arrive when the page has moved on to another
 * workspace, so the matchers first compare the permalink it concerns with the open one. Where the
 * open permalink turns out to be deleted, a blank state replaces the old one and the editor mode
 * survives.
 */
import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { SaveWorkspaceResult } from "@sievelab/schemas";
import { createWorkspaceIdentity, type EditorMode } from "@sievelab/shared";
import type { WorkspaceAddress } from "../../page/index.ts";
import { getErrorStatus, PERMALINK_ACCESS_LOST } from "../backend/api-error.ts";
import { detailsApi } from "../backend/detail-changes.ts";
import { workspaceApi } from "../backend/workspace-endpoints.ts";
import { type SaveMode, toAccess } from "./save-mode.ts";
import { workspaceClosed, workspaceLoaded } from "./workspace-actions.ts";
import type { WorkspaceBaseline } from "./workspace-baseline.ts";
import {
  applyPermalinkAccess,
  createWorkspaceState,
  readLibraryDetails,
  type WorkspaceState,
} from "./workspace-state.ts";

/** A save to the backend that has succeeded. */
export interface PermalinkChange extends SaveWorkspaceResult {
  /** The content that was sent, under the new identity. */
  snapshot: WorkspaceBaseline;
  editorMode: EditorMode;
  /** "update" adds a version to the open permalink, "save" makes a new one. */
  mode: "save" | "update";
  /**
   * Read when `mode` is "save"; an update leaves the access flags as they are.
   */
  saveMode?: SaveMode;
}

/** The requests whose details the state holds too, and where. */
const changedDetails = [
  [detailsApi.endpoints.favoriteWorkspace, "userDetails"],
  [detailsApi.endpoints.lockWorkspace, "permalinkDetails"],
  [detailsApi.endpoints.privateWorkspace, "permalinkDetails"],
  [detailsApi.endpoints.setWorkspaceTitle, "permalinkDetails"],
  [detailsApi.endpoints.setWorkspaceTags, "permalinkDetails"],
  [detailsApi.endpoints.updateLibraryEntry, "libraryDetails"],
] as const;

const { getWorkspace, deleteWorkspace, claimWorkspaces } = workspaceApi.endpoints;

const workspaceSlice = createSlice({
  name: "workspace",
  initialState: () => createWorkspaceState("match"),
  reducers: {
    // `persistedEditorMode` is left alone, so it still tells the mode of the saved copy.
    workspaceEditorModeChanged(state, { payload }: PayloadAction<EditorMode>) {
      state.editorMode = payload;
    },

    /** The workspace is a file's now, and no longer tied to a permalink. */
    workspaceSavedToFile: (
      state,
      {
        payload: { baseline, editorMode },
      }: PayloadAction<{ baseline: WorkspaceBaseline; editorMode: EditorMode }>,
    ): WorkspaceState => ({
      ...createWorkspaceState(state.editorMode),
      identity: baseline.key,
      saveBaseline: baseline,
      saveDestination: "file",
      persistedEditorMode: editorMode,
    }),

    /** What the page holds is an unsaved workspace now: its permalink was deleted, the changes stay. */
    workspaceDetached({ editorMode }): WorkspaceState {
      // The key is made without a permalink and goes into both identity and baseline; `dirty`
      // marks the kept content as unsaved.
      const key = createWorkspaceIdentity({ editorMode, permalink: null });
      return {
        ...createWorkspaceState(editorMode),
        identity: key,
        saveBaseline: { key, dirty: true },
      };
    },

    /** The workspace has a permalink, or its permalink a new version. */
    permalinkChanged(state, { payload }: PayloadAction<PermalinkChange>) {
      state.identity = payload.snapshot.key;
      state.saveBaseline = payload.snapshot;
      state.saveDestination = "cloud";
      state.persistedEditorMode = payload.editorMode;
      if (payload.mode === "save") {
        // Fields missing from this record fall back: the title to null, the tags to an empty list,
        // `isFavorite` to false. A new permalink thus inherits none of them from the one that was
        // open before.
        applyPermalinkAccess(state, {
          isOwner: true,
          isEditable: true,
          ...toAccess(payload.saveMode),
          permalinkDeleteCode: payload.permalinkDeleteCode,
        });
        // `applyPermalinkAccess` does not touch the library flag, so it needs its own line.
        state.permalinkDetails.isLibraryEntry = payload.isLibraryEntry;
        state.libraryDetails = { description: null, author: null, title: null };
      }
      state.permalinkDetails.fragment = payload.permalinkFragment;
      state.permalinkDetails.version = payload.version;
      // Has to come after `applyPermalinkAccess`, which sets this code to null when the record
      // lacks it.
      state.permalinkDetails.permalinkVersionDeleteCode = payload.permalinkVersionDeleteCode;
    },
  },
  extraReducers: (builder) => {
    // Redux Toolkit requires the `addCase` calls to come before any `addMatcher`.
    builder
      .addCase(workspaceLoaded, (_, { payload }) => payload.workspace)
      .addCase(workspaceClosed, () => createWorkspaceState("match"))
      .addMatcher(getWorkspace.matchFulfilled, (state, { payload }) => {
        if (isCurrentPermalink(state.permalinkDetails, payload)) {
          applyPermalinkAccess(state, payload);
          state.libraryDetails = readLibraryDetails(payload);
        }
      })
      .addMatcher(getWorkspace.matchRejected, (state, { payload, meta }) => {
        // The payload of a rejected request carries the error, so the address comes from the
        // request's own arguments. Other statuses leave the state alone.
        if (
          PERMALINK_ACCESS_LOST.includes(getErrorStatus(payload)) &&
          isCurrentPermalink(state.permalinkDetails, meta.arg.originalArgs)
        ) {
          // Without a record the rights, delete codes, title and tags are cleared, while the
          // fragment, version, privacy and lock flags stay.
          applyPermalinkAccess(state);
        }
      })
      .addMatcher(deleteWorkspace.matchFulfilled, (state, { meta }) => {
        if (isCurrentPermalink(state.permalinkDetails, meta.arg.originalArgs)) {
          // A returned state replaces the whole draft; without a match the handler returns nothing
          // and the state stays.
          return createWorkspaceState(state.editorMode);
        }
      })
      .addMatcher(claimWorkspaces.matchFulfilled, (state, { payload: claims }) => {
        const isDeleted = claims.some(
          (claim) => claim.action === "delete" && isCurrentPermalink(state.permalinkDetails, claim),
        );
        if (isDeleted) return createWorkspaceState(state.editorMode);
      });
    for (const [endpoint, details] of changedDetails) {
      builder.addMatcher(endpoint.matchFulfilled, (state, { meta }) => {
        const { permalinkFragment, body } = meta.arg.originalArgs;
        // The version is not compared: a changed detail applies whichever version is open.
        if (permalinkFragment === state.permalinkDetails.fragment) {
          // The keys of the body must be those of the details: `{ isLocked: true }` sets that flag
          // and leaves the title as it is.
          Object.assign(state[details], body);
        }
      });
    }
  },
});

/** Tells whether a record names the open permalink; one without a version names every version. */
function isCurrentPermalink(
  { fragment, version }: Pick<WorkspaceState["permalinkDetails"], "fragment" | "version">,
  { permalinkFragment, version: named = null }: WorkspaceAddress,
): boolean {
  // With version 2 of "abc123" open, an address of "abc123" matches with version 2, null or none,
  // but not with version 3.
  return fragment === permalinkFragment && (named === null || named === version);
}

export const workspaceReducer = workspaceSlice.reducer;
export const {
  workspaceDetached,
  workspaceEditorModeChanged,
  workspaceSavedToFile,
  permalinkChanged,
} = workspaceSlice.actions;
