/*
 * Draws the tree as nested lists, in which an open item draws its details and a further level of
 * items. What is open, selected and focused comes from the tree's context, and the items change it
 * through the functions found there. An item holds the focus itself and handles the keys that
 * open, close and select, while those that go up and down the lines are left to the tree's root.
 * Focus and pointer alike outline the item's part of the pattern.
 */
import { t } from "@sievelab/translations";
import { ChevronDown } from "lucide-react";
import { type ComponentProps, type KeyboardEvent, useEffect, useId, useRef, useState } from "react";
import { BaseButton } from "../../ui/index.ts";
import { DetailFocusContext, renderExplanationContent } from "../content/render-content.tsx";
import type { ExplanationNode } from "../pattern/explanation-node.ts";
import styles from "./explanation.module.css";
import { hoverExplanationMarker } from "./explanation-hover.ts";
import { LineText } from "./line-text.tsx";
import { useTree } from "./tree-context.ts";
import { hasInside } from "./tree-lines.ts";

/** Lines drawn at first; each time their end comes into view, as many again are added. */
const FIRST_LINES = 100;

/** The lines of one level. */
export function TreeItems({
  nodes,
  ...rest
}: ComponentProps<"ul"> & { nodes: readonly ExplanationNode[] }) {
  const { selected, around } = useTree().selection;
  const [limit, setLimit] = useState(FIRST_LINES);
  // The selected line, or the item around it on this level, has to be drawn even beyond the limit,
  // or it could not be scrolled to. A selection at index 250 makes 251 lines out of the first 100,
  // and reaching their end then raises the limit to 502.
  const selectedIndex = selected
    ? nodes.findIndex((node) => node === selected || around.has(node))
    : -1;
  const shown = nodes.slice(0, Math.max(limit, selectedIndex + 1));
  return (
    <ul {...rest}>
      {shown.map((node) => (
        <TreeItem key={node.source.id} node={node} />
      ))}
      {shown.length < nodes.length && <EndOfLines onReach={() => setLimit(2 * shown.length)} />}
    </ul>
  );
}

/** Tells when the last line drawn is about to come into view. */
function EndOfLines({ onReach }: { onReach: () => void }) {
  const end = useRef<HTMLLIElement>(null);
  // Without a dependency list the observer is made anew after each render. A new one reports at
  // once where its target stands, so an end that is still near after lines were added asks for
  // more.
  useEffect(() => {
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (entry?.isIntersecting) onReach();
      },
      { rootMargin: "50%" },
    );
    observer.observe(end.current!);
    return () => observer.disconnect();
  });
  return <li ref={end} role="none" />;
}

/** One line, with what stands beneath it while it is open. */
function TreeItem({ node }: { node: ExplanationNode }) {
  const { source, details, children } = node;
  const { id, marker } = source;
  const tree = useTree();
  const { selection, selectToken, focusedId, setFocusedId } = tree;
  const isOpen = tree.open.has(node);
  const setIsOpen = (isOpen: boolean) => tree.setOpen([node], isOpen);
  // Names the item by its own line alone; otherwise its name could take in the lines beneath it.
  const textId = useId();
  const linesId = useId();
  const isExpandable = hasInside(node);
  const isPressed = selection.selected === node;
  // Choosing the selected line again clears the selection.
  const select =
    selectToken && node.tokenIds.length > 0 ? () => selectToken(isPressed ? null : id) : null;

  function toggle(): void {
    setIsOpen(!isOpen);
    // What had the focus may be gone.
    setFocusedId(id);
  }

  function handleKeyDown(event: KeyboardEvent<HTMLElement>): void {
    // The items around this one hear of the key too.
    if (event.target !== event.currentTarget) return;
    const item = event.currentTarget;
    if (event.key === "Enter" || event.key === " ") {
      select?.();
    } else if (event.key === "ArrowRight" && isExpandable) {
      // Finds the first child, as it comes first in the document. An item that has only details
      // inside finds none, and the focus stays.
      if (isOpen) item.querySelector<HTMLElement>('[role="treeitem"]')?.focus();
      else setIsOpen(true);
    } else if (event.key === "ArrowLeft") {
      // The search begins at the parent because closest would match the item itself. On the top
      // level it finds nothing.
      if (isExpandable && isOpen) setIsOpen(false);
      else item.parentElement?.closest<HTMLElement>('[role="treeitem"]')?.focus();
    } else return;
    // Only keys handled above get here, so that arrows and Space do not scroll the page as well.
    event.preventDefault();
  }

  return (
    <li
      role="treeitem"
      aria-expanded={isExpandable ? isOpen : undefined}
      aria-selected={select ? isPressed : undefined}
      aria-labelledby={textId}
      aria-describedby={isOpen && details.length > 0 ? linesId : undefined}
      tabIndex={id === focusedId ? 0 : -1}
      onFocus={({ target, currentTarget }) => {
        // Focus events bubble in React, so one from a detail or from an item further in arrives
        // here too and must not count as this item's.
        if (target !== currentTarget) return;
        setFocusedId(id);
        // The line that loses the focus clears its outline on blur, which comes before this, so
        // the new outline stays.
        hoverExplanationMarker(marker);
      }}
      onBlur={() => hoverExplanationMarker(null)}
      onKeyDown={handleKeyDown}
    >
      <DetailFocusContext value={id === focusedId}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: the whole item takes the focus and the keys */}
        <div
          className={styles.row}
          onMouseEnter={() => hoverExplanationMarker(marker)}
          onMouseLeave={() => hoverExplanationMarker(null)}
          data-hovered={tree.hoveredNode === node || undefined}
        >
          {isExpandable && (
            <BaseButton
              className={styles.toggle}
              aria-label={t("Expand or collapse subtree")}
              tabIndex={-1}
              data-open={isOpen}
              onClick={toggle}
            >
              <ChevronDown />
            </BaseButton>
          )}
          <span id={textId} className={styles.text}>
            <LineText node={node} isPressed={isPressed} onSelect={select} />
          </span>
        </div>
        {isOpen && details.length > 0 && (
          <div id={linesId} className={styles.inside}>
            {details.map((detail, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the lines of a node never move
              <div key={index} className={styles.detail}>
                {renderExplanationContent(detail)}
              </div>
            ))}
          </div>
        )}
      </DetailFocusContext>
      {isOpen && children.length > 0 && (
        <TreeItems role="group" className={styles.inside} nodes={children} />
      )}
    </li>
  );
}
