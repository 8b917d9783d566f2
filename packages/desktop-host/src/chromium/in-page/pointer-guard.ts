/**
 * Keeps the browser from what it does with the pointer beyond the page: zooming with Ctrl and the
 * wheel, opening dropped files, going back with the mouse's side buttons.
 */
export function guardPointer(): void {
  addEventListener("wheel", (event) => event.ctrlKey && event.preventDefault(), { passive: false });
  for (const type of ["mousedown", "mouseup"] as const) {
    addEventListener(type, (event) => event.button > 2 && event.preventDefault(), true);
  }
  for (const type of ["dragover", "drop"] as const) {
    // Added anew each time, so that it hears the event after all listeners of the page.
    addEventListener(type, () => addEventListener(type, refuseFiles, { once: true }), true);
  }
}

/** Files that the page does not take would be opened in its place. */
function refuseFiles(event: DragEvent): void {
  if (event.defaultPrevented || !event.dataTransfer?.types.includes("Files")) return;
  event.preventDefault();
  event.dataTransfer.dropEffect = "none";
}
