import { useLayoutEffect, useRef, useState } from "react";
import type { TabStripItem } from "./tab-strip-item.ts";

/** What a click on a tab and its menu do with it. */
export interface TabCommands {
  /** The tab was clicked though it was selected already. */
  selectAgain: (item: TabStripItem) => void;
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
      selectAgain: (item) => latest.current.selectAgain(item),
      rename: (item) => latest.current.rename(item),
      remove: (item) => latest.current.remove(item),
      move: (item, distance) => latest.current.move(item, distance),
    }),
  );
  return stable;
}
