import { appEvents, getDesktopRuntime } from "../../state/index.ts";

function findLoadingScreen(): HTMLElement | null {
  return document.getElementById("app-loading");
}

export function isLoadingScreenShown(): boolean {
  return findLoadingScreen() !== null;
}

export function removeLoadingScreen(): void {
  findLoadingScreen()?.remove();
}

/** Fades the loading screen out and tells the page when it is gone. */
export async function dismissLoadingScreen(): Promise<void> {
  const screen = findLoadingScreen();
  if (!screen) return;
  screen.dataset.dismissed = "";
  screen.inert = true;
  // None where nothing moves, or while the page is not shown.
  await Promise.allSettled(screen.getAnimations().map(({ finished }) => finished));
  screen.remove();
  appEvents.emit("splash:hidden");
}

/**
 * Says in place of the loading screen that the page did not start. Always in English: the texts of
 * another language may be what failed.
 */
export function showLoadingError(): void {
  const block = document.createElement("div");
  block.className = "app-loading__error";
  const heading = document.createElement("h2");
  heading.textContent = "Unable to load sievelab";
  const advice = document.createElement("p");
  advice.textContent = "Please check your connection and reload the page.";
  const button = document.createElement("button");
  button.type = "button";
  button.textContent = "Reload page";
  button.onclick = () => void getDesktopRuntime().reload();
  block.append(heading, advice, button);
  findLoadingScreen()?.replaceChildren(block);
}
