import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import { EditorMode } from "@sievelab/shared";
import type { WorkspaceAddress } from "../../page/index.ts";
import { isAnswerTo, isFailureOf } from "../backend-answers.ts";
import type { Settings } from "../settings/settings.ts";
import { workspaceClosed, workspaceLoaded } from "./workspace-actions.ts";
import type { WorkspaceBaseline } from "./workspace-baseline.ts";
import {
  applyPermalinkAccess,
  createWorkspaceState,
  type WorkspaceState,
} from "./workspace-state.ts";

/** What the backend answers to a save. */
export interface SaveWorkspaceResult {
  permalinkFragment: string;
  version: number;
  permalinkDeleteCode: string | null;
  permalinkVersionDeleteCode: string | null;
  savedToAccount: boolean;
  isLibraryEntry: boolean;
}

/** A save to the backend that has succeeded. */
export interface PermalinkChange extends SaveWorkspaceResult {
  /** The content that was sent, under the new identity. */
  snapshot: WorkspaceBaseline;
  editorMode: EditorMode;
  /** "update" adds a version to the open permalink, "save" makes a new one. */
  mode: "save" | "update";
  saveMode?: Settings["saveMode"];
}

/** Statuses that say the user may no longer see the permalink. */
const PERMALINK_ACCESS_LOST_STATUSES: readonly unknown[] = [401, 403, 404];

/** Requests whose body is the details that they change, as the state holds them too. */
const changedDetails = [
  ["favoriteWorkspace", "userDetails"],
  ["lockWorkspace", "permalinkDetails"],
  ["privateWorkspace", "permalinkDetails"],
  ["setWorkspaceTitle", "permalinkDetails"],
  ["setWorkspaceTags", "permalinkDetails"],
  ["updateLibraryEntry", "libraryDetails"],
] as const;

const workspaceSlice = createSlice({
  name: "workspace",
  initialState: () => createWorkspaceState(EditorMode.MATCH),
  reducers: {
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

    /** The workspace has a permalink, or its permalink a new version. */
    permalinkChanged(state, { payload }: PayloadAction<PermalinkChange>) {
      state.identity = payload.snapshot.key;
      state.saveBaseline = payload.snapshot;
      state.saveDestination = "cloud";
      state.persistedEditorMode = payload.editorMode;
      if (payload.mode === "save") {
        applyPermalinkAccess(state, {
          isOwner: true,
          isEditable: true,
          isPrivate: payload.saveMode === "private",
          isLocked: payload.saveMode === "locked",
          permalinkDeleteCode: payload.permalinkDeleteCode,
        });
        state.permalinkDetails.isLibraryEntry = payload.isLibraryEntry;
        state.libraryDetails = { description: null, author: null, title: null };
      }
      state.permalinkDetails.fragment = payload.permalinkFragment;
      state.permalinkDetails.version = payload.version;
      state.permalinkDetails.permalinkVersionDeleteCode = payload.permalinkVersionDeleteCode;
    },
  },
  extraReducers: (builder) => {
    builder
      .addCase(workspaceLoaded, (_, { payload }) => payload.workspace)
      .addCase(workspaceClosed, () => createWorkspaceState(EditorMode.MATCH))
      .addMatcher(isAnswerTo("getWorkspace"), (state, { payload }) => {
        if (isCurrentPermalink(state.permalinkDetails, payload)) {
          applyPermalinkAccess(state, payload);
        }
      })
      .addMatcher(isFailureOf("getWorkspace"), (state, { payload, meta }) => {
        if (
          PERMALINK_ACCESS_LOST_STATUSES.includes(payload?.status) &&
          isCurrentPermalink(state.permalinkDetails, meta.arg.originalArgs)
        ) {
          applyPermalinkAccess(state);
        }
      })
      .addMatcher(isAnswerTo("deleteWorkspace"), (state, { meta }) => {
        if (isCurrentPermalink(state.permalinkDetails, meta.arg.originalArgs)) {
          return createWorkspaceState(state.editorMode);
        }
      })
      .addMatcher(isAnswerTo("claimWorkspaces"), (state, { payload: claims }) => {
        const isDeleted = claims.some(
          (claim) => claim.action === "delete" && isCurrentPermalink(state.permalinkDetails, claim),
        );
        if (isDeleted) return createWorkspaceState(state.editorMode);
      });
    for (const [endpoint, details] of changedDetails) {
      builder.addMatcher(isAnswerTo(endpoint), (state, { meta }) => {
        const { permalinkFragment, body } = meta.arg.originalArgs;
        if (permalinkFragment === state.permalinkDetails.fragment) {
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
  return fragment === permalinkFragment && (named === null || named === version);
}

export const workspaceReducer = workspaceSlice.reducer;
export const { workspaceEditorModeChanged, workspaceSavedToFile, permalinkChanged } =
  workspaceSlice.actions;
