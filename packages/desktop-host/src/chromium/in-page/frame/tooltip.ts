const container = document.querySelector<HTMLElement>("#views")!;
const strips = new Map<number, HTMLIFrameElement>();

/** Prepares the strip that a view's page may draw into; it must be loaded before it is asked for. */
export function createTooltip(view: number, url: string): void {
  strips.get(view)?.remove();
  const strip = document.createElement("iframe");
  strip.className = "tooltip";
  strip.hidden = true;
  strip.setAttribute("sandbox", "allow-same-origin");
  strip.src = url;
  strips.set(view, strip);
  container.append(strip);
}

/** `height` is in device-independent pixels. */
export function showTooltip(view: number, height: number, zoom: number): void {
  const strip = strips.get(view);
  if (!strip) return;
  strip.hidden = false;
  strip.style.zoom = String(zoom);
  strip.style.height = `${height / zoom}px`;
}

export function hideTooltip(view: number): void {
  const strip = strips.get(view);
  if (strip) strip.hidden = true;
}

export function removeTooltip(view: number): void {
  strips.get(view)?.remove();
  strips.delete(view);
}

/** Reports when the window moves; only looked at while a tooltip is shown, since no event tells. */
export function watchPlace(onMoved: () => void): void {
  let place = "";
  setInterval(() => {
    if ([...strips.values()].every((strip) => strip.hidden)) {
      place = "";
      return;
    }
    const now = `${screenX},${screenY}`;
    if (place && now !== place) onMoved();
    place = now;
  }, 100);
}
