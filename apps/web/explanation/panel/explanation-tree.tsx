import { t } from "@sievelab/translations";
import { type KeyboardEvent, useEffect, useLayoutEffect, useMemo, useState } from "react";
import { type AppEventListener, appEvents } from "../../page/index.ts";
import { useSelectedRegexToken } from "../../store/index.ts";
import type { ExplanationNode } from "../pattern/explanation-node.ts";
import type { LabelParts } from "../pattern/label-parts.ts";
import { useClearExplanationHover, useSelectedMarker } from "./explanation-hover.ts";
import type { SetOpen } from "./open-items.ts";
import { TreeContext } from "./tree-context.ts";
import { TreeItems } from "./tree-item.tsx";
import { findNodeAt, findSelection } from "./tree-lines.ts";

interface ExplanationTreeProps {
  nodes: readonly ExplanationNode[];
  labelParts: LabelParts;
  open: ReadonlySet<ExplanationNode>;
  setOpen: SetOpen;
}

/** The lines of an explanation. The tree is one stop of the Tab key; the arrow keys go through it. */
export function ExplanationTree({ nodes, labelParts, open, setOpen }: ExplanationTreeProps) {
  const { selectedTokenId, selectToken } = useSelectedRegexToken();
  const [focused, setFocused] = useState({ nodes, id: nodes[0]?.source.id });
  // Another pattern numbers its parts anew.
  const focusedId = focused.nodes === nodes ? focused.id : nodes[0]?.source.id;
  useClearExplanationHover();
  const selection = useMemo(() => findSelection(nodes, selectedTokenId), [nodes, selectedTokenId]);
  useSelectedMarker(selection.selected?.source.marker ?? null);
  // Also what the user had closed; only the user closes it.
  useLayoutEffect(() => {
    if (selection.around.size > 0) setOpen(selection.around, true);
  }, [selection, setOpen]);
  const hoveredNode = useNodeHoveredInPattern(nodes);
  const tree = useMemo(
    () => ({
      labelParts,
      open,
      setOpen,
      selection,
      hoveredNode,
      selectToken,
      focusedId,
      setFocusedId: (id: number) => setFocused({ nodes, id }),
    }),
    [nodes, labelParts, open, setOpen, selection, hoveredNode, selectToken, focusedId],
  );
  return (
    <TreeContext value={tree}>
      <TreeItems role="tree" aria-label={t("Explanation")} nodes={nodes} onKeyDown={moveFocus} />
    </TreeContext>
  );
}

/** The line about the token that the pointer is over in the pattern. */
function useNodeHoveredInPattern(nodes: readonly ExplanationNode[]): ExplanationNode | null {
  const [hovered, setHovered] = useState<ExplanationNode | null>(null);
  useEffect(() => {
    const follow: AppEventListener<"patternToken:hover"> = (_event, span) => {
      setHovered(span && findNodeAt(nodes, span));
    };
    appEvents.on("patternToken:hover", follow);
    return () => void appEvents.off("patternToken:hover", follow);
  }, [nodes]);
  return hovered;
}

/** Goes to the line above or below, or to the first or last one, whatever their levels. */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="treeitem"]')];
  const index = items.findIndex((item) => item.matches(":focus"));
  const targets: Record<string, HTMLElement | undefined> = {
    ArrowUp: items[index - 1],
    ArrowDown: items[index + 1],
    Home: items[0],
    End: items.at(-1),
  };
  const target = targets[event.key];
  if (index < 0 || !target) return;
  event.preventDefault();
  target.focus();
}
