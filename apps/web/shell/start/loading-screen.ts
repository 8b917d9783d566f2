import { appEvents, getDesktopRuntime } from "../../page/index.ts";

function findLoadingScreen(): HTMLElement | null {
  return document.getElementById("app-loading");
}

export function isLoadingScreenShown(): boolean {
  return findLoadingScreen() !== null;
}

/** Uncovers the page and tells the rest of it. */
export function removeLoadingScreen(): void {
  const screen = findLoadingScreen();
  if (!screen) return;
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
