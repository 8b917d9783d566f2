import { usePanelLayout } from "../layout/panel-layout.ts";
import { DetailsDrawer } from "./details-drawer.tsx";
import { DockedDetails } from "./docked-details.tsx";

/** What is told of the open pattern: beside the content, or in a drawer where room is short. */
export function DetailsPanel() {
  const { right } = usePanelLayout();
  if (right.activeSection === null) return null;
  return right.compact ? <DetailsDrawer activeSection={right.activeSection} /> : <DockedDetails />;
}
