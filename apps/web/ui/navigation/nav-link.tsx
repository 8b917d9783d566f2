/*
 * Renders a navigation row as a link and marks it when it leads to the user's location. The target
 * is resolved by the router and compared with the current location, unless the caller decides with
 * `current`. It must be rendered inside a router, because it reads the location from there.
 */
import { Check } from "lucide-react";
import type { MouseEvent } from "react";
import { type Path, useLocation, useResolvedPath } from "react-router";
import { Link, type LinkProps } from "../buttons/link.tsx";
import { joinClasses } from "../class-names.ts";
import { Tooltip } from "../tooltips/tooltip.tsx";
import styles from "./nav-item.module.css";
import { NavItemContent, type NavItemLook } from "./nav-item-content.tsx";

export interface NavLinkProps
  extends NavItemLook,
    Omit<LinkProps, keyof NavItemLook | "noTheme" | "withExternalIcon"> {
  /** Whether the link leads to where the user is; found out from the address when left out. */
  current?: boolean;
}

/** Whether the user is where a link leads. What the link leaves open may be anything. */
function isCurrentLocation(target: Path, location: Path): boolean {
  // The path must match in full: at "/r/abc?x=1" a link to "/r/abc" is current, one to "/r" or
  // "/r/abc?x=2" is not.
  return (
    target.pathname === location.pathname &&
    (!target.search || target.search === location.search) &&
    (!target.hash || target.hash === location.hash)
  );
}

/** A row of a navigation list that leads somewhere. */
export function NavLink({
  absolute = false,
  children,
  className,
  current,
  disabled = false,
  disabledTooltip,
  endAdornment,
  icon,
  loading = false,
  onClick,
  tabIndex,
  to,
  tone,
  ...rest
}: NavLinkProps) {
  const location = useLocation();
  // Hooks must run on every render, so an absolute link resolves an empty path; the result goes
  // unused.
  const target = useResolvedPath(absolute ? "" : to);
  // `??` lets an explicit false stand, where `||` would fall through to the comparison.
  const isCurrent = current ?? (!absolute && isCurrentLocation(target, location));
  const isOff = disabled || loading;

  function handleClick(event: MouseEvent<HTMLAnchorElement>) {
    // An anchor has no disabled state of its own, so the click is cancelled here and the caller's
    // handler is skipped.
    if (isOff) event.preventDefault();
    else onClick?.(event);
  }

  const link = (
    <Link
      noTheme
      to={to}
      absolute={absolute}
      className={joinClasses(styles.item, className)}
      data-tone={tone}
      data-disabled={isOff || undefined}
      aria-current={isCurrent ? "page" : undefined}
      aria-disabled={isOff || undefined}
      aria-busy={loading || undefined}
      tabIndex={isOff ? -1 : tabIndex}
      onClick={handleClick}
      {...rest}
    >
      <NavItemContent
        icon={icon}
        loading={loading}
        endAdornment={isCurrent ? <Check /> : endAdornment}
      >
        {children}
      </NavItemContent>
    </Link>
  );
  if (!isOff || !disabledTooltip) return link;
  return (
    <Tooltip text={disabledTooltip} multiline>
      {link}
    </Tooltip>
  );
}
