/*
 * Describes a saved version as a union of two shapes, a regex workspace and a text pipeline, which
 * share the access and version fields. Checking preferredEditorMode against "text-pipeline" tells
 * them apart and narrows the type to the content that belongs to it.
 */
import type { PipelineLayer, UnitTest } from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import type { WithoutKey } from "../../page/index.ts";
import type { SavedRegexContent } from "../regex-editor/regex-editor-state.ts";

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

interface SavedVersion extends PermalinkAccess {
  permalinkFragment: string;
  version: number;
  isLibraryEntry: boolean;
  /**
   * These may be absent even when isLibraryEntry is true, so a reader has to handle undefined as
   * well as null.
   */
  libraryTitle?: string | null;
  libraryAuthor?: string | null;
  libraryDescription?: string | null;
}

interface SavedRegexWorkspace extends SavedVersion, SavedRegexContent {
  preferredEditorMode: Exclude<EditorMode, "text-pipeline">;
  /**
   * Keys are not part of a saved version; they have to be made on loading.
   */
  unitTests: WithoutKey<UnitTest>[];
}

interface SavedPipelineWorkspace extends SavedVersion {
  preferredEditorMode: "text-pipeline";
  textPipeline: { initialInput: string; layers: WithoutKey<PipelineLayer>[] };
}

/** One saved version of a workspace, as the backend gives it. */
export type SavedWorkspace = SavedRegexWorkspace | SavedPipelineWorkspace;
