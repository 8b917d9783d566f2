import { createContext, useContext } from "react";
import type { ExplanationNode } from "../pattern/explanation-node.ts";
import type { LabelParts } from "../pattern/label-parts.ts";
import type { SetOpen } from "./open-items.ts";
import type { TreeSelection } from "./tree-lines.ts";

/** What all lines of the tree share. */
interface TreeState {
  labelParts: LabelParts;
  open: ReadonlySet<ExplanationNode>;
  setOpen: SetOpen;
  selection: TreeSelection;
  /** The line about what is hovered in the pattern. */
  hoveredNode: ExplanationNode | null;
  /** Null where no part can be selected. */
  selectToken: ((tokenId: number | null) => void) | null;
  /** The item to which the Tab key leads. */
  focusedId: number | undefined;
  setFocusedId: (id: number) => void;
}

export const TreeContext = createContext<TreeState | null>(null);

export function useTree(): TreeState {
  const tree = useContext(TreeContext);
  if (!tree) throw new Error("A line of the explanation stands outside its tree");
  return tree;
}
