/*
 * Catches the ways out of a document, which are navigations, clicks that ask for another window
 * and calls of open, and posts their addresses to the host. Clicks wait until the page's handlers
 * have had their say, while navigations are stopped at once.
 */
import { afterEvent, holdDefault } from "../held-default.ts";
import type { Connection } from "./connection.ts";
import type { OpenStrip } from "./tooltip-strip.ts";

/** Leaves it to the host where links, new windows and the page's own navigations lead. */
export function guardLeaving(connection: Connection, openStrip: OpenStrip): void {
  const openWindow = (address: string, frameName: string) => {
    connection.post({
      type: "openWindow",
      address: new URL(address, location.href).href,
      frameName,
    });
  };

  navigation.addEventListener("navigate", (event) => {
    const { destination, navigationType, cancelable, downloadRequest } = event;
    // Moves within the document and reloads stay with the browser, as they lead nowhere else.
    if (destination.sameDocument || navigationType === "reload") return;
    if (downloadRequest !== null) {
      // A download is announced but not cancelled here.
      connection.post({ type: "download", address: destination.url });
    } else if (cancelable) {
      event.preventDefault();
      connection.post({ type: "navigate", address: destination.url });
    }
  });

  const followLink = (event: MouseEvent) => {
    const link = findLink(event);
    if (!link || link.hasAttribute("download") || !opensWindow(event, link)) return;
    // A page that handles the click itself gets no window on top.
    const wasHandled = holdDefault(event);
    // The link may be without its address by then.
    const { href, target } = link;
    afterEvent(() => wasHandled() || openWindow(href, target));
  };
  addEventListener("click", followLink, true);
  // The right button fires auxclick too, so only the middle one, 1, may pass.
  addEventListener("auxclick", (event) => event.button === 1 && followLink(event), true);

  // An empty address with a name, as in open("", "tip"), goes to the strip. A bare open() posts
  // about:blank. The page gets null for a window, so it has no handle on what the host opens.
  globalThis.open = (address = "", frameName = "") => {
    if (String(address) === "" && frameName !== "") return openStrip(frameName);
    openWindow(String(address) || "about:blank", frameName);
    return null;
  };

  // A page cannot hold back what the host does with it; it may still put its things in order.
  addEventListener(
    "beforeunload",
    (event) => {
      // These own properties shadow the event's real ones. returnValue stays writable, since
      // assigning to it would otherwise throw in strict mode.
      Object.defineProperties(event, {
        preventDefault: { value: () => {} },
        returnValue: { value: "", writable: true },
      });
    },
    true,
  );
}

export function findLink(event: Event): HTMLAnchorElement | null {
  const isLink = (target: EventTarget) => target instanceof HTMLAnchorElement && target.href !== "";
  return (event.composedPath().find(isLink) as HTMLAnchorElement | undefined) ?? null;
}

function opensWindow(event: MouseEvent, link: HTMLAnchorElement): boolean {
  // The targets "_self" and "_TOP" stay in this view; "_blank" or a name such as "help" asks for a
  // window.
  const isElsewhere = link.target !== "" && !/^_(self|parent|top)$/i.test(link.target);
  return isElsewhere || event.button === 1 || event.ctrlKey || event.shiftKey || event.metaKey;
}
