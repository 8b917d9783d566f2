import {
  type Active,
  type ClientRect,
  type CollisionDetection,
  DndContext,
  type DragEndEvent,
  type DragOverEvent,
  DragOverlay,
  type Modifier,
  type Over,
  PointerSensor,
  pointerWithin,
  type SensorDescriptor,
  type SensorOptions,
  useSensor,
  useSensors,
} from "@dnd-kit/core";
import { restrictToWindowEdges, snapCenterToCursor } from "@dnd-kit/modifiers";
import { arrayMove, SortableContext } from "@dnd-kit/sortable";
import { type ReactNode, useMemo, useState } from "react";
import { createPortal } from "react-dom";

type Axis = "vertical" | "horizontal";

interface SortableListProps<Item extends { key: string }> {
  items: readonly Item[];
  /** Gets the items in their new order, the one that was moved, and the one whose place it took. */
  onReorder: (items: Item[], moved: Item, target: Item) => void;
  onDraggingChange?: (isDragging: boolean) => void;
  /** Draws the item that hangs at the pointer. */
  renderOverlay: (item: Item) => ReactNode;
  /** Draws the items in the order given, each a sortable item of the kit under its key. */
  children: (items: readonly Item[]) => ReactNode;
  /** The way the items stand in; null lets the pointer's whole position count. */
  axis?: Axis | null;
  sensors?: SensorDescriptor<SensorOptions>[];
}

/** Both keys are those of the unchanged order: the dragged item takes the place of the target. */
interface SortableListDrag {
  activeKey: string;
  targetKey: string;
}

/** The key of an item, which may be registered under another id. */
function getItemKey({ id, data }: Active | Over): string {
  return String(data.current?.itemKey ?? id);
}

function getCentre(rect: ClientRect): { x: number; y: number } {
  return { x: rect.left + rect.width / 2, y: rect.top + rect.height / 2 };
}

/** Finds the item under the pointer, and forgives a pointer that strays to the side of the list. */
function createCollisionDetection(axis: Axis | null): CollisionDetection {
  return (input) => {
    const { active, pointerCoordinates, droppableRects, collisionRect } = input;
    if (!pointerCoordinates || !axis) return pointerWithin(input);
    const centre = getCentre(droppableRects.get(active.id) ?? collisionRect);
    return pointerWithin({
      ...input,
      pointerCoordinates:
        axis === "vertical"
          ? { x: centre.x, y: pointerCoordinates.y }
          : { x: pointerCoordinates.x, y: centre.y },
    });
  };
}

/** Hangs what is dragged beneath the pointer, so that the place it goes to stays in sight. */
const hangBelowPointer: Modifier = (input) => {
  const centred = snapCenterToCursor(input);
  return { ...centred, y: centred.y + (input.draggingNodeRect?.height ?? 0) / 2 + 8 };
};

const overlayModifiers = [hangBelowPointer, restrictToWindowEdges];

// The items are drawn in their new order while one is dragged: nothing needs to be pushed aside.
const keepInPlace = () => null;

// Items are dragged by pointer only, and what is dragged says nothing about itself: the menus that
// move items do, and work by keyboard.
const silent = {
  screenReaderInstructions: { draggable: "" },
  announcements: {
    onDragStart: () => undefined,
    onDragOver: () => undefined,
    onDragEnd: () => undefined,
    onDragCancel: () => undefined,
  },
};

/** A list whose items can be dragged into another order, which shows while they are dragged. */
export function SortableList<Item extends { key: string }>({
  items,
  onReorder,
  onDraggingChange,
  renderOverlay,
  children,
  axis = "vertical",
  sensors,
}: SortableListProps<Item>) {
  const [drag, setDrag] = useState<SortableListDrag | null>(null);
  // A shorter movement stays a click.
  const pointerSensors = useSensors(
    useSensor(PointerSensor, { activationConstraint: { distance: 5 } }),
  );
  const collisionDetection = useMemo(() => createCollisionDetection(axis), [axis]);

  const activeIndex = items.findIndex(({ key }) => key === drag?.activeKey);
  const targetIndex = items.findIndex(({ key }) => key === drag?.targetKey);
  const activeItem = items[activeIndex];
  const targetItem = items[targetIndex];
  const hasMoved =
    activeItem !== undefined && targetItem !== undefined && activeItem !== targetItem;
  const shownItems = hasMoved ? arrayMove([...items], activeIndex, targetIndex) : items;
  // The kit draws every item anew for another list of keys.
  const shownKeys = useMemo(() => shownItems.map(({ key }) => key), [shownItems]);

  function handleDragStart({ active }: { active: Active }) {
    const key = getItemKey(active);
    setDrag({ activeKey: key, targetKey: key });
    onDraggingChange?.(true);
    // The kit says nothing of the end when that comes before it has drawn the drag.
    const dragging = new AbortController();
    const end = () => {
      dragging.abort();
      setTimeout(stopDragging);
    };
    window.addEventListener("pointerup", end, { signal: dragging.signal });
    window.addEventListener("pointercancel", end, { signal: dragging.signal });
  }

  function handleDragOver({ over }: DragOverEvent) {
    if (!over) return;
    const overKey = getItemKey(over);
    const overIndex = shownItems.findIndex(({ key }) => key === overKey);
    const target = items[overIndex];
    if (!target || overIndex === targetIndex) return;
    setDrag((current) => current && { ...current, targetKey: target.key });
  }

  function stopDragging() {
    setDrag(null);
    onDraggingChange?.(false);
  }

  function handleDragEnd({ over }: DragEndEvent) {
    stopDragging();
    if (over && hasMoved) onReorder([...shownItems], activeItem, targetItem);
  }

  return (
    <DndContext
      accessibility={silent}
      collisionDetection={collisionDetection}
      sensors={sensors ?? pointerSensors}
      onDragStart={handleDragStart}
      onDragOver={handleDragOver}
      onDragEnd={handleDragEnd}
      onDragCancel={stopDragging}
    >
      <SortableContext items={shownKeys} strategy={keepInPlace}>
        {children(shownItems)}
      </SortableContext>
      {createPortal(
        <DragOverlay
          dropAnimation={null}
          modifiers={overlayModifiers}
          style={{ width: "max-content", height: "max-content", pointerEvents: "none" }}
        >
          {activeItem && (
            <div aria-hidden="true" inert>
              {renderOverlay(activeItem)}
            </div>
          )}
        </DragOverlay>,
        document.body,
      )}
    </DndContext>
  );
}
