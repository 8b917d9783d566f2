import { history } from "@codemirror/commands";
import { Compartment, EditorState, type Extension } from "@codemirror/state";
import { remoteOnlyFilter } from "./text-filters.ts";

/** Holds what an editor needs to be edited, or to be read only. */
export const editingCompartment = new Compartment();

/** A text that only its owner changes has no undo history: there is nothing of the user's in it. */
export function editingExtension(isReadOnly: boolean): Extension {
  return isReadOnly ? [EditorState.readOnly.of(true), remoteOnlyFilter] : history();
}
