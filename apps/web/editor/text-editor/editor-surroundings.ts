import type { EditorView } from "@codemirror/view";
import { type ComponentType, createContext, type ReactNode, type Ref, type RefObject } from "react";
import type { SelectionTarget } from "./selection-target.ts";

/** A file that was read into text. */
export interface LoadedFile {
  name: string;
  content: string;
}

/** What may be done with files that are dropped on an editor or picked for it. */
export interface FileInsertionOptions {
  enabled: boolean;
  /** The test string that the editor shows. */
  testStringKey?: string | null;
  /** Adds files as test strings of their own; without it they only go to the end of the text. */
  onAddTestStrings?: (files: LoadedFile[]) => void;
}

export interface FileInsertionAreaProps {
  /** The placeholder of the editor. */
  children?: ReactNode;
  editor: RefObject<EditorView | null>;
  options: FileInsertionOptions;
  ref?: Ref<FileInsertionHandle>;
}

export interface FileInsertionHandle {
  openFiles: () => void;
}

/**
 * What other features add to every text editor. They build on the editor, so it does not import
 * them: whoever mounts the page hands them over.
 */
export interface EditorSurroundings {
  /** Takes dropped and picked files. */
  FileInsertionArea?: ComponentType<FileInsertionAreaProps>;
  /** Offers what the assistant can do with a selection. */
  SelectionAssistantPopover?: ComponentType<{ target: SelectionTarget | null }>;
}

export const EditorSurroundingsContext = createContext<EditorSurroundings>({});
