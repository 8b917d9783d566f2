import type { Connection } from "./connection.ts";

/**
 * Gives the view a history of its own. The browser keeps one list of steps for all frames of a
 * window, so that going back in one view would move another; therefore every step here replaces
 * the last one in the browser's eyes, and the host keeps the view's list.
 */
export function ownHistory(connection: Connection, state: unknown): void {
  const replace = history.replaceState.bind(history);
  if (state !== null) replace(state, "");

  const change =
    (type: "push" | "replace"): History["pushState"] =>
    (data, _unused, url) => {
      replace(data, "", url);
      connection.post({ type: "history", change: type, state: data });
    };
  const step = (offset = 0) => {
    if (offset === 0) location.reload();
    else connection.post({ type: "historyStep", offset });
  };
  Object.defineProperties(History.prototype, {
    pushState: { value: change("push") },
    replaceState: { value: change("replace") },
    go: { value: step },
    back: { value: () => step(-1) },
    forward: { value: () => step(1) },
  });

  connection.on("historyEntry", (entry) => {
    replace(entry.state, "", entry.address);
    dispatchEvent(new PopStateEvent("popstate", { state: entry.state }));
  });

  navigation.addEventListener("navigate", (event) => {
    if (!event.hashChange || event.navigationType !== "push" || !event.cancelable) return;
    event.preventDefault();
    // The browser still scrolls to the place and tells the page.
    location.replace(event.destination.url);
    connection.post({ type: "history", change: "push", state: null });
  });
}
