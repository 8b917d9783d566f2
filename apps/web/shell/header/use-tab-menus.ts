/*
 * Hands each tab menu a ref to close it by and callbacks that record which tab's menu is open.
 */
import { useCallback, useEffect, useState } from "react";
import type { GetTabMenuProps } from "../../frame/index.ts";
import { getDesktopRuntime } from "../../page/index.ts";

/** Tells which tab has its menu open, and closes it when the user turns to another page. */
export function useTabMenus(): { openMenuKey: string | null; getMenuProps: GetTabMenuProps } {
  const [openMenuKey, setOpenMenuKey] = useState<string | null>(null);
  const [menus] = useState(
    () => new Map<string, NonNullable<ReturnType<GetTabMenuProps>["actionsRef"]>>(),
  );
  const getMenuProps = useCallback<GetTabMenuProps>(
    (key, kind) => {
      // One tab can have menus of several kinds, so the kind is part of the id. Each menu gets the
      // same ref at every call.
      const id = `${kind} ${key}`;
      const actionsRef = menus.get(id) ?? { current: null };
      menus.set(id, actionsRef);
      return {
        actionsRef,
        onOpenChange: (isOpen) => {
          if (isOpen) setOpenMenuKey(key);
        },
        onOpenChangeComplete: (isOpen) => {
          // If the menu of b opens while that of a is still closing, the key is already b and the
          // end of a leaves it alone.
          if (!isOpen) setOpenMenuKey((present) => (present === key ? null : present));
        },
      };
    },
    [menus],
  );
  useEffect(
    () =>
      getDesktopRuntime().onMenuDismissed(() => {
        for (const { current } of menus.values()) current?.close();
      }),
    [menus],
  );
  return { openMenuKey, getMenuProps };
}
