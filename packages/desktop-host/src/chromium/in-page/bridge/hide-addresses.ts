import { afterEvent } from "../held-default.ts";

/**
 * Keeps the browser from showing the address of a link that the pointer or the focus is on. Those of
 * the application's own links mean nothing to anybody. Meanwhile the link does without its address,
 * and it gets it back only while a click or a key may follow it.
 */
export function hideAddresses(): void {
  let hidden: HTMLAnchorElement | null = null;
  /** What the link had. Its address comes back first, or it would lose the focus. */
  let attributes: { name: string; before: string | null }[] = [];

  const restore = () => {
    const link = hidden;
    hidden = null;
    for (const { name, before } of attributes) {
      if (name === "href" && link?.hasAttribute(name)) continue;
      if (before === null) link?.removeAttribute(name);
      else link?.setAttribute(name, before);
    }
    attributes = [];
  };
  const hide = (link: HTMLAnchorElement | undefined) => {
    if (link === hidden && !link?.hasAttribute("href")) return;
    restore();
    if (!link || link.origin !== location.origin || link.hasAttribute("download")) return;
    attributes = ["href", "tabindex", "role"].map((name) => ({
      name,
      before: link.getAttribute(name),
    }));
    hidden = link;
    if (!link.hasAttribute("role")) link.setAttribute("role", "link");
    // Else a link with the focus would lose it.
    if (!link.hasAttribute("tabindex")) link.tabIndex = 0;
    link.removeAttribute("href");
  };

  const hideTarget = (event: Event) => {
    const link = event.composedPath().find((target) => target instanceof HTMLAnchorElement);
    // A link that leads on gives the focus away, and still has the pointer on it.
    if (link || event.type !== "focusin" || !hidden?.matches(":hover")) hide(link);
  };
  const show = ({ type, target }: Event) => {
    const link = hidden;
    // The pointer can rest on a link while the user types, whose keys lead nowhere.
    if (type === "keydown" && target !== link) return;
    restore();
    afterEvent(() => link?.isConnected && hidden === null && hide(link));
  };

  for (const type of ["pointerover", "pointermove"] as const) {
    addEventListener(type, (event) => event.buttons === 0 && hideTarget(event), true);
  }
  addEventListener("focusin", hideTarget, true);
  for (const type of ["keydown", "click", "auxclick", "contextmenu"]) {
    addEventListener(type, show, true);
  }
}
