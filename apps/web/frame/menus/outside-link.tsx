import { hasRealHost } from "@sievelab/shared";
import type { ReactNode } from "react";
import { trackEvent } from "../../page/index.ts";
import { type IconComponent, MenuLinkItem } from "../../ui/index.ts";

interface OutsideLinkProps {
  to: string;
  icon?: IconComponent;
  topic?: string;
  children: ReactNode;
}

/** An entry of a menu that opens a page in the browser; none while its address leads nowhere. */
export function OutsideLink({ to, icon, topic, children }: OutsideLinkProps) {
  if (!hasRealHost(to)) return null;
  return (
    <MenuLinkItem
      absolute
      external
      to={to}
      icon={icon}
      onClick={topic ? () => trackEvent("docs.clicked", { topic }) : undefined}
    >
      {children}
    </MenuLinkItem>
  );
}
