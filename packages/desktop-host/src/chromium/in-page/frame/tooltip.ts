const container = document.querySelector<HTMLElement>("#views")!;
const strips = new Map<number, HTMLIFrameElement>();
let onMoved = () => {};
let watching: ReturnType<typeof setInterval> | undefined;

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
  watchPlace();
}

export function hideTooltip(view: number): void {
  const strip = strips.get(view);
  if (strip) strip.hidden = true;
  watchPlace();
}

export function removeTooltip(view: number): void {
  strips.get(view)?.remove();
  strips.delete(view);
  watchPlace();
}

/** Hears when the window moves while a tooltip is shown. */
export function setMovedListener(listener: () => void): void {
  onMoved = listener;
}

/** No event tells that a window moves; looking while no tooltip is shown would only cost power. */
function watchPlace(): void {
  clearInterval(watching);
  if ([...strips.values()].every((strip) => strip.hidden)) return;
  const readPlace = () => `${screenX},${screenY}`;
  const place = readPlace();
  watching = setInterval(() => readPlace() !== place && onMoved(), 100);
}
