import type { EditorMode } from "@sievelab/shared";
import type { InferOutput } from "valibot";
import type { pipelineLayerSchema } from "../pipeline-layer.ts";
import type { SavedTexts } from "../saved-texts.ts";
import type { testStringSchema } from "../test-string.ts";
import type { unitTestSchema } from "../unit-test.ts";

/** What the backend tells about the access that the asking user has. */
export interface PermalinkAccess {
  isOwner?: boolean;
  isFavorite?: boolean;
  isEditable?: boolean;
  isPrivate?: boolean;
  isLocked?: boolean;
  permalinkDeleteCode?: string | null;
  permalinkVersionDeleteCode?: string | null;
  title?: string | null;
  tags?: string[];
}

/** A version of a saved workspace. */
export interface WorkspaceVersion {
  version: number;
  preferredEditorMode: EditorMode;
}

interface SavedVersion extends PermalinkAccess {
  permalinkFragment: string;
  version: number;
  /** Leads the content along, see `content-version.ts`. */
  contentVersion?: number;
  isLibraryEntry: boolean;
  libraryTitle?: string | null;
  libraryAuthor?: string | null;
  libraryDescription?: string | null;
}

/** The members of a saved workspace that the regex editor takes. */
export interface SavedRegexContent
  extends Omit<SavedTexts, "flavor" | "substitution" | "extraction"> {
  /** Any text: a workspace may name the library that runs a flavour. */
  flavor: string;
  substitution: string | null;
  extraction: string | null;
  testStrings: InferOutput<typeof testStringSchema>[];
}

interface SavedRegexWorkspace extends SavedVersion, SavedRegexContent {
  preferredEditorMode: Exclude<EditorMode, "text-pipeline">;
  unitTests: InferOutput<typeof unitTestSchema>[];
}

interface SavedPipelineWorkspace extends SavedVersion {
  preferredEditorMode: "text-pipeline";
  textPipeline: { initialInput: string; layers: InferOutput<typeof pipelineLayerSchema>[] };
}

/** One saved version of a workspace, as the backend gives it. */
export type SavedWorkspace = SavedRegexWorkspace | SavedPipelineWorkspace;

/** What the backend answers to a save. */
export interface SaveWorkspaceResult {
  permalinkFragment: string;
  version: number;
  /** Deletes every version; only for whoever made the workspace or owns it. */
  permalinkDeleteCode: string | null;
  permalinkVersionDeleteCode: string | null;
  savedToAccount: boolean;
  isLibraryEntry: boolean;
}

/** Takes what was saved without an account into one: a whole workspace, or one version of another's. */
export type WorkspaceClaim = { action: "add"; permalinkFragment: string } & (
  | { deleteCode: string }
  | { version: number; versionDeleteCode: string }
);

/** What became of a claim: the workspace is in the account now, or it is gone. */
export interface ClaimResult {
  action: "add" | "delete";
  permalinkFragment: string;
  /** Absent when every version is meant. */
  version?: number;
}
