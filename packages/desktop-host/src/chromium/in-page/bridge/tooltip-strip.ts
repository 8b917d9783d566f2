import type { Connection } from "./connection.ts";

/** Opens the strip over the window for the page to draw into; null when the shell does not allow it. */
export type OpenStrip = (frameName: string) => Window | null;

/**
 * The strip is a frame beside the views, from the page's own site, so that the page can reach into
 * it. To the page it looks like a window that it opened.
 */
export function offerTooltipStrip(connection: Connection): OpenStrip {
  let isOpen = false;
  connection.on("tooltipClosed", () => {
    isOpen = false;
    findStrip()?.dispatchEvent(new Event("pagehide"));
  });
  return (frameName) => {
    const strip = findStrip();
    if (!strip) return null;
    if (!isOpen && !connection.ask({ type: "openTooltip", frameName })) return null;
    isOpen = true;
    Object.defineProperties(strip, {
      closed: { get: () => !isOpen, configurable: true },
      close: {
        value: () => {
          if (isOpen) connection.post({ type: "closeTooltip" });
          isOpen = false;
        },
        configurable: true,
      },
    });
    return strip;
  };
}

function findStrip(): Window | null {
  for (let index = 0; index < parent.length; index++) {
    const frame = parent[index];
    if (frame && frame !== self && isOwn(frame)) return frame;
  }
  return null;
}

/** Frames of other sites let nobody see their document. */
function isOwn(frame: Window): boolean {
  try {
    return frame.document !== null;
  } catch {
    return false;
  }
}
