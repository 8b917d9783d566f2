import type { ReactElement } from "react";
import { createPortal } from "react-dom";

/** Renders into the body of the page, where no panel cuts it off. */
export function BodyPortal({ children }: { children: ReactElement }) {
  return typeof document === "undefined" ? children : createPortal(children, document.body);
}
