/**
 * Keeps the browser from what it does with the pointer beyond the page: zooming with Ctrl and the
 * wheel, opening dropped files, going back with the mouse's side buttons. `takeFiles` gets the files
 * that the page makes no use of; without it they are refused.
 */
export function guardPointer(takeFiles?: (files: File[]) => void): void {
  const keepZoom = (event: WheelEvent) => event.ctrlKey && event.preventDefault();
  const guardWheel = () => {
    removeEventListener("wheel", keepZoom);
    addEventListener("wheel", keepZoom, { passive: false });
  };
  guardWheel();
  // The browser forgets the listener of a page that loads out of sight, and zooms without asking it.
  for (const type of ["focus", "pointerover"]) addEventListener(type, guardWheel, { once: true });
  for (const type of ["mousedown", "mouseup"] as const) {
    addEventListener(type, (event) => event.button > 2 && event.preventDefault(), true);
  }
  for (const type of ["dragover", "drop"] as const) {
    // Added anew each time, so that it hears the event after all listeners of the page.
    addEventListener(type, () => addEventListener(type, keepFiles, { once: true }), true);
  }

  /** Files that nobody takes would be opened in the page's place. */
  function keepFiles(event: DragEvent): void {
    const { defaultPrevented, dataTransfer } = event;
    if (defaultPrevented || !dataTransfer?.types.includes("Files")) return;
    event.preventDefault();
    dataTransfer.dropEffect = takeFiles ? "copy" : "none";
    if (event.type === "drop") takeFiles?.([...dataTransfer.files]);
  }
}
