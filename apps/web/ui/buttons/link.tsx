import { ExternalLink } from "lucide-react";
import type { AnchorHTMLAttributes, Ref } from "react";
import { Link as RouterLink } from "react-router";
import { joinClasses } from "../class-names.ts";
import styles from "./link.module.css";

export interface LinkProps extends Omit<AnchorHTMLAttributes<HTMLAnchorElement>, "href"> {
  ref?: Ref<HTMLAnchorElement>;
  /** A path of the page's routes or, with `absolute`, a full address. */
  to: string;
  absolute?: boolean;
  /** Leaves out the look of a link, for what has a look of its own. */
  noTheme?: boolean;
  withExternalIcon?: boolean;
}

const outsideSchemes = new Set(["http:", "https:", "mailto:"]);

/**
 * The address as it may stand in the page, else none. Links come out of texts of other people too:
 * beside the application's own addresses only those go on that the system may open.
 */
function getSafeAddress(address: string, isDownload: boolean): string | undefined {
  // An empty one, left by the check of a markdown text, would lead to the page itself.
  if (address === "" || !URL.canParse(address, location.href)) return undefined;
  const { protocol } = new URL(address, location.href);
  const isOwn = protocol === location.protocol || (isDownload && protocol === "blob:");
  return isOwn || outsideSchemes.has(protocol) ? address : undefined;
}

/**
 * A link within the application or, with `absolute`, to any address. Addresses outside are opened by
 * the shell, which gets every navigation that the page's routes do not take.
 */
export function Link({
  to,
  absolute = false,
  noTheme = false,
  withExternalIcon = false,
  className,
  children,
  ...rest
}: LinkProps) {
  const shared = {
    className: joinClasses(!noTheme && styles.link, className),
    children: withExternalIcon ? (
      <>
        {children}
        <ExternalLink className={styles.externalIcon} />
      </>
    ) : (
      children
    ),
    ...rest,
  };
  if (!absolute) return <RouterLink to={to} {...shared} />;
  return <a href={getSafeAddress(to, rest.download !== undefined)} rel="noreferrer" {...shared} />;
}
