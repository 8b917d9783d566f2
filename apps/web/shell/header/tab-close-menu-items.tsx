import type { DesktopTabEntry } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { MenuItem } from "../../ui/index.ts";

interface TabCloseMenuItemsProps {
  tabs: readonly DesktopTabEntry[];
  /** The position of the tab whose menu it is. */
  index: number;
  onCloseTabs: (tabs: readonly DesktopTabEntry[]) => void;
}

/** The entries of a tab's menu that close it or its neighbours. */
export function TabCloseMenuItems({ tabs, index, onCloseTabs }: TabCloseMenuItemsProps) {
  const entries = [
    { text: t("Close tab"), closed: tabs.slice(index, index + 1) },
    { text: t("Close other tabs"), closed: tabs.toSpliced(index, 1) },
    { text: t("Close tabs to the left"), closed: tabs.slice(0, index) },
    { text: t("Close tabs to the right"), closed: tabs.slice(index + 1) },
    { text: t("Close all tabs"), closed: tabs },
  ];
  return entries.map(({ text, closed }) => (
    <MenuItem key={text} disabled={closed.length === 0} onClick={() => onCloseTabs(closed)}>
      {text}
    </MenuItem>
  ));
}
