/*
 * Runs the page that surrounds the views: it offers the host a set of commands on the global
 * object and sends messages back as JSON through a function that the host puts there. Work on
 * views, menus, tooltips and message boxes goes to the neighbouring modules; title, icon, colours
 * and sizes are set right here. Loading the module does the whole setup, so the menu bar and the
 * views' container must already be in the document. Size and theme are reported once at the start
 * and again at each change.
 */
import { BINDING_NAME, type FrameCommands, type FrameMessage, type HeldKey } from "../../wire.ts";
import { holdKeys } from "../held-keys.ts";
import { guardKeys } from "../key-guard.ts";
import { guardPointer } from "../pointer-guard.ts";
import { collectText } from "./key-field.ts";
import { openMenu } from "./menu.ts";
import { openMenuBar, setMenuBar, setUpMenuBar } from "./menu-bar.ts";
import { showMessage } from "./message-box.ts";
import * as tooltip from "./tooltip.ts";
import * as views from "./views.ts";

const menuBar = document.querySelector<HTMLElement>("#menu-bar")!;
const container = document.querySelector<HTMLElement>("#views")!;

/**
 * A message sent before the host's function exists is dropped without an error, which is why
 * `reportStart` waits for that function.
 */
function post(message: FrameMessage): void {
  const send: unknown = Reflect.get(globalThis, BINDING_NAME);
  if (typeof send === "function") send(JSON.stringify(message));
}

const commands: FrameCommands = {
  createView: views.createView,
  removeView(id) {
    views.removeView(id);
    tooltip.removeTooltip(id);
  },
  loadView: views.loadView,
  placeView: views.placeView,
  stackView: views.stackView,
  showView: views.showView,
  setClickable: views.setClickable,
  // A factor of 1.25 makes the root font 125%, so lengths given in rem grow together with the
  // views.
  zoomViews(factor) {
    // The menus' sizes go by that of the letters.
    document.documentElement.style.fontSize = `${factor * 100}%`;
    views.zoomViews(factor);
  },
  focusView: views.focusView,
  leaveViews: views.leaveViews,
  noteFocus: views.noteFocus,
  setTitle(title) {
    document.title = title;
    menuBar.ariaLabel = title;
  },
  setIcon(url) {
    document.querySelector<HTMLLinkElement>("link[rel=icon]")!.href = url;
  },
  setBackground(color) {
    document.body.style.background = color;
  },
  setTheme(source) {
    // An empty value removes the inline setting, so the style sheet or the browser decides again.
    document.documentElement.style.colorScheme = source === "system" ? "" : source;
  },
  setLeastSize(width, height) {
    container.style.minWidth = `${width}px`;
    container.style.minHeight = `${height}px`;
  },
  setEnabled(isEnabled) {
    menuBar.inert = !isEnabled;
    container.inert = !isEnabled;
    // This has to come after `inert` is gone, because nothing inside an inert element can take the
    // focus.
    if (isEnabled) views.returnFocus();
  },
  setMenuBar,
  openMenuBar,
  showContextMenu(items, view, x, y) {
    openMenu(items, views.getWindowPoint(view, x, y), {
      withFirstItem: true,
      // The menu closes before it reports a choice, so the focus is already on its way back when
      // the host hears of the item.
      choose: ({ number }) => post({ type: "menuItem", item: number }),
      closed: views.returnFocus,
    });
  },
  showMessage,
  createTooltip: tooltip.createTooltip,
  showTooltip: tooltip.showTooltip,
  hideTooltip: tooltip.hideTooltip,
  writeClipboard: (text) => navigator.clipboard.writeText(text),
};
Object.assign(globalThis, { frameCommands: commands });

setUpMenuBar(({ number }) => post({ type: "menuItem", item: number }));
tooltip.setMovedListener(() => post({ type: "moved" }));
guardPointer();
views.passOnFocus();
// Keys that no view gets wait for one.
const passKey = (key: HeldKey) => post({ type: "heldKey", key });
// The condition is a function because the answer changes while the page runs. Text put together in
// the key field takes the same way to the host as these keys.
holdKeys(() => !views.areCovered(), passKey);
collectText(passKey);
guardKeys(() => {});
addEventListener("contextmenu", (event) => event.preventDefault());
addEventListener("pointerdown", () => container.inert && post({ type: "raised" }));
// The host answers the question whether the page may go.
addEventListener("beforeunload", (event) => event.preventDefault());
addEventListener("visibilitychange", () =>
  post({ type: "minimised", isMinimised: document.hidden }),
);
function reportSize(): void {
  post({ type: "resized", width: container.clientWidth, height: container.clientHeight });
}
// An observer also reports once soon after it starts. That message is lost if the host's function
// is late, and `reportStart` makes up for it.
new ResizeObserver(reportSize).observe(container);

const themeQueries = {
  isDark: matchMedia("(prefers-color-scheme: dark)"),
  prefersReducedTransparency: matchMedia("(prefers-reduced-transparency: reduce)"),
  prefersHighContrast: matchMedia("(prefers-contrast: more), (forced-colors: active)"),
};
/**
 * Sends all three answers whichever query changed, so the host never has to merge a part into an
 * older state.
 */
function reportTheme(): void {
  const { isDark, prefersReducedTransparency, prefersHighContrast } = themeQueries;
  post({
    type: "theme",
    theme: {
      isDark: isDark.matches,
      prefersReducedTransparency: prefersReducedTransparency.matches,
      prefersHighContrast: prefersHighContrast.matches,
    },
  });
}
for (const query of Object.values(themeQueries)) query.addEventListener("change", reportTheme);

/** The host waits for these two before it uses the page. On a busy machine the line to it may come late. */
function reportStart(): void {
  // Tries again about every 10 ms, without a limit, until the function is there; only then can the
  // two reports arrive.
  if (!Reflect.has(globalThis, BINDING_NAME)) return void setTimeout(reportStart, 10);
  reportSize();
  reportTheme();
}
reportStart();
