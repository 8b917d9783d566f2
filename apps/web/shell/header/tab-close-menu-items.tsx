import type { DesktopTabEntry } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { createContext, useContext } from "react";
import { MenuItem } from "../../ui/index.ts";

interface ClosableTabs {
  tabs: readonly DesktopTabEntry[];
  onCloseTabs: (ids: readonly string[]) => void;
}

/** Reaches the open menu alone: a change of one tab need not draw all others again. */
export const ClosableTabsContext = createContext<ClosableTabs>({ tabs: [], onCloseTabs() {} });

/** The entries of a tab's menu that close it or its neighbours. */
export function TabCloseMenuItems({ tabKey }: { tabKey: string }) {
  const { tabs, onCloseTabs } = useContext(ClosableTabsContext);
  const index = tabs.findIndex(({ id }) => id === tabKey);
  const entries = [
    { text: t("Close tab"), closed: tabs.slice(index, index + 1) },
    { text: t("Close other tabs"), closed: tabs.toSpliced(index, 1) },
    { text: t("Close tabs to the left"), closed: tabs.slice(0, index) },
    { text: t("Close tabs to the right"), closed: tabs.slice(index + 1) },
    { text: t("Close all tabs"), closed: tabs },
  ];
  return entries.map(({ text, closed }) => (
    <MenuItem
      key={text}
      disabled={closed.length === 0}
      onClick={() => onCloseTabs(closed.map(({ id }) => id))}
    >
      {text}
    </MenuItem>
  ));
}
