import { createLateComponent } from "../../ui/index.ts";
import { usePanelLayout } from "../layout/panel-layout.ts";
import { DockedDetails } from "./docked-details.tsx";

// A window with room for the panel never needs the drawer.
const DetailsDrawer = createLateComponent(
  async () => (await import("./details-drawer.tsx")).DetailsDrawer,
);

/** What is told of the open pattern: beside the content, or in a drawer where room is short. */
export function DetailsPanel() {
  const { activeSection, compact } = usePanelLayout().right;
  if (activeSection === null) return null;
  return compact ? <DetailsDrawer activeSection={activeSection} /> : <DockedDetails />;
}
