import type {
  ClaimResult,
  SavedWorkspace,
  SaveWorkspaceResult,
  WorkspaceClaim,
  WorkspaceContent,
  WorkspaceVersion,
} from "@sievelab/schemas";
import type { Settings } from "../settings/settings.ts";
import { api, copiesOf } from "./api.ts";

/** The content with where it goes. */
type WorkspaceSave = WorkspaceContent & {
  /** The open workspace gets a new version; null makes a new one. */
  permalinkFragment: string | null;
  /** Only for a new workspace of somebody who is signed in. */
  saveMode?: Settings["saveMode"];
  /** A UUID that all attempts of one save have in common. */
  saveCode?: string;
};

/** What the page knows of the workspace that gets a new version; 409 says that it has changed since. */
interface KnownWorkspace {
  /** The newest version that the user has seen. */
  basedOn: number;
  isPrivate: boolean;
}

/** Saving, opening and deleting workspaces. */
export const workspaceApi = api.injectEndpoints({
  endpoints: (build) => ({
    getWorkspace: build.query<SavedWorkspace, { permalinkFragment: string; version: number }>({
      query: ({ permalinkFragment, version }) => `/api/workspace/${permalinkFragment}/${version}`,
      providesTags: (_, __, { permalinkFragment: id }) => [{ type: "Workspace", id }],
    }),

    /** The oldest first. */
    getWorkspaceVersions: build.query<
      { permalinkFragment: string; versions: WorkspaceVersion[] },
      { permalinkFragment: string }
    >({
      query: ({ permalinkFragment }) => `/api/workspace/${permalinkFragment}`,
      providesTags: (_, __, { permalinkFragment: id }) => [{ type: "Workspace", id }],
    }),

    saveWorkspace: build.mutation<
      SaveWorkspaceResult,
      { body: WorkspaceSave; known?: KnownWorkspace }
    >({
      query: ({ body, known }) => ({
        url: "/api/workspace",
        method: "POST",
        params: known && { basedOn: known.basedOn, isPrivate: known.isPrivate || null },
        body,
      }),
      invalidatesTags: (saved) =>
        saved ? ["UserData", { type: "Workspace", id: saved.permalinkFragment }] : [],
    }),

    /** Answers the versions that are left; null as the version deletes all of them. */
    deleteWorkspace: build.mutation<
      WorkspaceVersion[],
      { permalinkFragment: string; version: number | null; deleteCode: string }
    >({
      async queryFn({ permalinkFragment, version, deleteCode }, _, __, send) {
        const url = `/api/workspace/${version ?? ""}`;
        const { data, error } = await send({ url, method: "DELETE", body: { deleteCode } });
        if (!error) return { data: data as WorkspaceVersion[] };
        if (error.status !== 404) return { error };
        // An earlier attempt may have succeeded, and its answer got lost. Another code may also have
        // taken the place of this one: only what is no longer there counts as deleted.
        const rest = await send(`/api/workspace/${permalinkFragment}`);
        if (rest.error) return rest.error.status === 404 ? { data: [] } : { error };
        const { versions } = rest.data as { versions: WorkspaceVersion[] };
        const isThere = version === null || versions.some((left) => left.version === version);
        return isThere ? { error } : { data: versions };
      },
      invalidatesTags: (left, _, { permalinkFragment }) =>
        left ? copiesOf(permalinkFragment) : [],
    }),

    claimWorkspaces: build.mutation<ClaimResult[], { body: WorkspaceClaim[] }>({
      query: ({ body }) => ({ url: "/api/workspace/claim", method: "POST", body }),
      invalidatesTags: (results) =>
        results
          ? [
              "UserData",
              "LibraryEntries",
              "LibraryEntry",
              ...results.map(({ permalinkFragment: id }) => ({ type: "Workspace" as const, id })),
            ]
          : [],
    }),
  }),
});
