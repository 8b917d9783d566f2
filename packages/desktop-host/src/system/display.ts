/** Whether there is a screen to show windows on. */
export function hasDisplay(): boolean {
  return Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);
}

/** Wayland lets no program bring back a window that is minimised. */
export function canRestoreWindows(): boolean {
  return !process.env.WAYLAND_DISPLAY;
}
