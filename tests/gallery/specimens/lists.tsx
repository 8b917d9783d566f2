/*
 * Shows a list that can be dragged into another order and a panel that can be dragged to another
 * width. Both results are kept in ListSpecimens: the list hands back its reordered items, the
 * handle a new width, and the next render draws from them.
 */
import { useSortable } from "@dnd-kit/sortable";
import { useRef, useState } from "react";
import { ResizeHandle, SortableList } from "../../../apps/web/ui/index.ts";
import styles from "../gallery.module.css";
import { Specimen } from "../specimen.tsx";

/**
 * The key is at once the React key, the sortable id and the text shown, so it has to be unique.
 */
interface Item {
  key: string;
}

function SortableItem({ item }: { item: Item }) {
  // The item stays in the list, faded to 0.4, while renderOverlay draws the one being dragged.
  const { setNodeRef, listeners, isDragging } = useSortable({ id: item.key });
  return (
    <li ref={setNodeRef} {...listeners} style={{ opacity: isDragging ? 0.4 : 1, padding: 4 }}>
      {item.key}
    </li>
  );
}

export function ListSpecimens() {
  const [items, setItems] = useState<Item[]>([{ key: "one" }, { key: "two" }, { key: "three" }]);
  // Lets the handle ask for the width as drawn, or 0 while there is no element.
  const panel = useRef<HTMLDivElement>(null);
  // Lies within the handle's bounds of 60 to 240, and onReset repeats it.
  const [width, setWidth] = useState(120);
  return (
    <>
      <Specimen title="An order to change">
        <SortableList
          items={items}
          onReorder={setItems}
          renderOverlay={({ key }) => <span className={styles.plate}>{key}</span>}
        >
          {(shown) => (
            <ul className={styles.plate}>
              {shown.map((item) => (
                <SortableItem key={item.key} item={item} />
              ))}
            </ul>
          )}
        </SortableList>
      </Specimen>
      <Specimen title="Panels to resize">
        <div className={styles.columns}>
          <div ref={panel} className={styles.panel} style={{ width }} />
          <ResizeHandle
            ariaLabel="Resize the left panel"
            getBounds={() => ({ min: 60, max: 240, value: panel.current?.offsetWidth ?? 0 })}
            onValueChange={setWidth}
            onReset={() => setWidth(120)}
          />
        </div>
      </Specimen>
    </>
  );
}
