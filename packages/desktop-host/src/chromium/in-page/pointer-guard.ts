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
    addEventListener(type, (event) => {
      if (event.defaultPrevented || !event.dataTransfer?.types.includes("Files")) return;
      event.preventDefault();
      event.dataTransfer.dropEffect = "none";
    });
  }
}
