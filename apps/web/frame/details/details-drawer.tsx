/*
 * Shows the active details section in a drawer at the right edge, under a header whose menu
 * switches sections. Whether the drawer is open and which section is active are both held by the
 * panel layout; the components here only read that state and call back into it. A choice in the
 * menu therefore returns as a new `activeSection`.
 */
import { Drawer } from "@base-ui/react/drawer";
import { TOGGLE_SIDEBAR } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { X } from "lucide-react";
import { useMemo } from "react";
import { ShortcutBoundary } from "../../shortcuts/index.ts";
import { Backdrop, IconButton, MenuSelect } from "../../ui/index.ts";
import drawerStyles from "../drawer.module.css";
import { usePanelLayout } from "../layout/panel-layout.ts";
import styles from "./details-drawer.module.css";
import { SectionBody } from "./section-body.tsx";
import type { ShownSection } from "./section-contents.ts";
import { useNewSections } from "./use-new-sections.ts";

/** Shows one section at a time over the page. */
export function DetailsDrawer({ activeSection }: { activeSection: ShownSection }) {
  const { right } = usePanelLayout();
  // Passed to a boundary that is enabled only while the drawer is open. The list keeps its
  // identity until `right` changes.
  const bindings = useMemo(
    () => [
      {
        shortcut: TOGGLE_SIDEBAR.right,
        description: t("Toggle details panel"),
        handler: right.toggle,
      },
    ],
    [right],
  );
  // The drawer is controlled: a swipe or another way of closing only calls onDrawerOpenChange, and
  // the drawer goes away once `drawerOpen` turns false.
  return (
    <Drawer.Root
      open={right.drawerOpen}
      onOpenChange={right.onDrawerOpenChange}
      swipeDirection="right"
    >
      <Drawer.Portal>
        <ShortcutBoundary bindings={bindings} enabled={right.drawerOpen}>
          <Backdrop />
          <Drawer.Viewport className={drawerStyles.viewport}>
            <Drawer.Popup
              className={drawerStyles.popup}
              data-side="right"
              aria-label={t("Details panel")}
            >
              <nav className={styles.content} aria-label={t("Sidebar")}>
                <DetailsSwitcher activeSection={activeSection} />
              </nav>
            </Drawer.Popup>
          </Drawer.Viewport>
        </ShortcutBoundary>
      </Drawer.Portal>
    </Drawer.Root>
  );
}

/** The choice of the section, and the section itself. */
function DetailsSwitcher({ activeSection }: { activeSection: ShownSection }) {
  const { right } = usePanelLayout();
  const newSections = useNewSections();
  // The capital letters matter, since JSX takes a lowercase tag for an HTML element. A section may
  // come without a HeaderAction.
  const { Body, HeaderAction } = activeSection;
  // The key on the section's wrapper makes React build it anew when the section changes, so
  // neither component state nor scroll position carries over from one section to the next.
  return (
    <>
      <header className={styles.header}>
        <MenuSelect
          ariaLabel={t("Details sections")}
          className={styles.select}
          value={activeSection.key}
          items={right.sections.map(({ key, title }) => ({
            value: key,
            label: t(title),
            isNew: newSections[key],
          }))}
          onValueChange={(value) => {
            // The lookup turns the menu's value back into a section key; a value that fits no
            // section is ignored.
            const chosen = right.sections.find(({ key }) => key === value);
            if (chosen) right.openSection(chosen.key);
          }}
        />
        {HeaderAction && <HeaderAction />}
        <IconButton
          variant="ghost"
          icon={X}
          tooltip={t("Close details panel")}
          onClick={right.closeDrawer}
        />
      </header>
      <div key={activeSection.key} className={styles.section}>
        <SectionBody>
          <Body />
        </SectionBody>
      </div>
    </>
  );
}
