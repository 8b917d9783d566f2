import { TOOLBAR_TOOLTIP_WINDOW } from "@sievelab/shared";
import { type ComponentProps, type RefObject, useLayoutEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { getDesktopRuntime } from "../../page/index.ts";
import type { TooltipActions } from "../../ui/index.ts";

interface ToolbarTooltipWindowProps extends ComponentProps<"div"> {
  /** Closes the tooltip when the window goes. */
  actions: TooltipActions;
}

/**
 * Draws a tooltip into the small window that the shell lays over all pages: below its header the
 * shell page itself is hidden behind the tabs. An invisible copy stays in the page, which gives the
 * tooltip its size and with it its place.
 */
export function ToolbarTooltipWindow({ actions, ref, ...content }: ToolbarTooltipWindowProps) {
  const copy = useRef<HTMLDivElement>(null);
  const container = useTooltipContainer(actions, copy);
  return (
    <>
      <div {...content} ref={copy} aria-hidden="true" style={{ visibility: "hidden" }} />
      {container && createPortal(<div {...content} ref={ref} />, container)}
    </>
  );
}

/** Opens the window while the tooltip is shown, and gives the block in it that stands at its place. */
function useTooltipContainer(
  actions: TooltipActions,
  copy: RefObject<HTMLElement | null>,
): HTMLElement | null {
  const [container, setContainer] = useState<HTMLElement | null>(null);
  useLayoutEffect(() => {
    const tooltipWindow = window.open("", TOOLBAR_TOOLTIP_WINDOW);
    const positioner = copy.current?.parentElement;
    if (!tooltipWindow || !positioner) return;
    const { document: page } = tooltipWindow;
    if (!page.head.hasChildNodes()) dressLikeThisPage(page);
    const block = page.createElement("div");
    // The window begins where this page does, so that a place is the same in both.
    const follow = () => block.setAttribute("style", positioner.getAttribute("style") ?? "");
    follow();
    const observer = new MutationObserver(follow);
    observer.observe(positioner, { attributeFilter: ["style"] });
    page.body.append(block);
    setContainer(block);

    const stopFollowingTheme = getDesktopRuntime().onTheme((theme) => {
      page.documentElement.dataset.theme = theme;
    });
    const closeTooltip = () => {
      actions.current?.close();
      actions.current?.unmount();
    };
    tooltipWindow.addEventListener("pagehide", closeTooltip);
    return () => {
      stopFollowingTheme();
      observer.disconnect();
      tooltipWindow.removeEventListener("pagehide", closeTooltip);
      block.remove();
      if (!page.body.hasChildNodes() && !tooltipWindow.closed) tooltipWindow.close();
    };
  }, [actions, copy]);
  return container;
}

function dressLikeThisPage(page: Document): void {
  for (const link of document.querySelectorAll<HTMLLinkElement>("link[rel=stylesheet]")) {
    const copied = page.createElement("link");
    copied.rel = "stylesheet";
    copied.href = link.href;
    page.head.append(copied);
  }
  for (const { name, value } of document.documentElement.attributes) {
    page.documentElement.setAttribute(name, value);
  }
}
