/*
 * Draws the rail's help button and the popup menu it opens. One flag for unread news picks the
 * button's icon and its spoken description, and is handed on to the menu's items.
 */
import { Menu } from "@base-ui/react/menu";
import { t } from "@sievelab/translations";
import { CircleQuestionMark } from "lucide-react";
import { firstView, useNewFeatureIndicator } from "../../page/index.ts";
import { createLateComponent, loadAfter, MenuPopup } from "../../ui/index.ts";
import { RailButton } from "../rail-button.tsx";
import { HelpIcon } from "./help-icon.tsx";

/**
 * The items are named only in a dynamic import; a static one would make their code load together
 * with the rail.
 */
const HelpMenuItems = createLateComponent(
  loadAfter(firstView, async () => (await import("./help-menu-items.tsx")).HelpMenuItems),
);

/** Opens the help; its sign tells of news. */
export function RailHelpMenu() {
  const { isVisible: hasNews } = useNewFeatureIndicator({ id: "whats-new", ttl: 30 });
  return (
    <Menu.Root>
      <Menu.Trigger
        render={
          <RailButton
            label={t("Help")}
            aria-description={hasNews ? t("Unread release notes") : undefined}
          >
            {hasNews ? <HelpIcon /> : <CircleQuestionMark />}
          </RailButton>
        }
      />
      <MenuPopup side="right" align="end">
        <HelpMenuItems hasNews={hasNews} />
      </MenuPopup>
    </Menu.Root>
  );
}
