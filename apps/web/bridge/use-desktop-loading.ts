import { useEffect } from "react";

/** Shows the page's tab as loading while `isActive` holds. */
export function useDesktopLoading(isActive: boolean): void {
  useEffect(() => (isActive ? window.desktopEditor?.beginLoading() : undefined), [isActive]);
}
