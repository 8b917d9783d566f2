import { useLayoutEffect, useRef, useState } from "react";
import type { TabStripItem } from "./tab-strip-item.ts";

/** What the menu of a tab does with it. */
export interface TabCommands {
  rename: (item: TabStripItem) => void;
  remove: (item: TabStripItem) => void;
  /** Moves it by so many places to the right. */
  move: (item: TabStripItem, distance: number) => void;
}

/**
 * Gives functions that always run the latest commands and yet stay the same ones, so that a strip
 * drawn again does not draw all of its tabs again.
 */
export function useStableCommands(commands: TabCommands): TabCommands {
  const latest = useRef(commands);
  useLayoutEffect(() => {
    latest.current = commands;
  });
  const [stable] = useState(
    (): TabCommands => ({
      rename: (item) => latest.current.rename(item),
      remove: (item) => latest.current.remove(item),
      move: (item, distance) => latest.current.move(item, distance),
    }),
  );
  return stable;
}
