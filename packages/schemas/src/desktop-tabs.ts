import { EDITOR_MODES, type EditorMode } from "@sievelab/shared";
import * as v from "valibot";
import { type RouteId, routeIdSchema } from "./desktop-draft.ts";
import { workspaceSaveDestinationSchema } from "./workspace-details.ts";

/** What a tab's page tells the shell about itself, for the tab strip and the menus. */
export const workspaceStatusSchema = v.object({
  /** Null for a page that was not found. */
  pageId: v.nullable(routeIdSchema),
  destination: workspaceSaveDestinationSchema,
  /** Only of a workspace that is saved to the cloud. */
  workspaceTitle: v.optional(v.string()),
  /** The page's editor mode when it has one, else its page id. */
  viewKey: v.nullable(v.picklist([...EDITOR_MODES, ...routeIdSchema.options])),
  canSave: v.boolean(),
  canExport: v.boolean(),
  canFind: v.boolean(),
  canToggleLeft: v.boolean(),
  canToggleRight: v.boolean(),
  leftOpen: v.boolean(),
  /** Null for a page without a right panel. */
  rightOpen: v.nullable(v.boolean()),
  /** The page is between two routes. */
  isNavigating: v.boolean(),
  /** The page has loads under way. */
  isLoading: v.boolean(),
  modalOpen: v.boolean(),
});

export type WorkspaceStatus = v.InferOutput<typeof workspaceStatusSchema>;

/** One tab as the tab strip shows it. */
export interface DesktopTabEntry {
  id: string;
  /** The name that the user gave the tab. */
  customName?: string;
  /** The name of the tab's file, or the title of its saved workspace. */
  documentTitle?: string;
  /** Absent while the tab was never opened. */
  viewKey?: EditorMode | RouteId | null;
  isNavigating: boolean;
  isLoading: boolean;
}

/** What the header of the window needs to know of the tab that is shown. */
export interface ActiveTabStatus {
  leftOpen: boolean;
  rightOpen: boolean | null;
  canToggleLeft: boolean;
  canToggleRight: boolean;
  canGoBack: boolean;
  canGoForward: boolean;
}

/** The window's tabs in their order. */
export interface DesktopTabModel {
  tabs: DesktopTabEntry[];
  /** The tab that is shown; one that is still being opened is not active yet. */
  activeId: string | null;
  activeStatus: ActiveTabStatus | null;
}

/** What menus and header ask of the page in the active tab. */
export type PageAction =
  | "save"
  | "save-as"
  | "export"
  | "find"
  | "find-next"
  | "find-previous"
  | "show-settings"
  | "show-shortcuts"
  | "show-changelog"
  | "toggle-left"
  | "toggle-right";

/** What can be done to the active tab; the shell itself moves through its history. */
export type WorkspaceAction = PageAction | "back" | "forward";

/** What the Window menu asks of the tab strip, for the active tab. */
export type TabCommand = "rename" | "close";

/**
 * Where the shell page lies: beneath the tabs, with only its header in sight, or above them. "loading"
 * only fills the window until a tab can be seen, "overlay" has a menu or the like open, and "modal" a
 * dialog, during which nothing new opens.
 */
export const shellLayers = ["workspace", "loading", "overlay", "modal"] as const;
export type ShellLayer = (typeof shellLayers)[number];

/** The theme in force. */
export type Theme = "light" | "dark";

/** What the Edit menu asks of the field with the focus. */
export type HistoryCommand = "undo" | "redo";
