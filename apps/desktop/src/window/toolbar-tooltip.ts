import type { HostPage, HostWindow, TooltipWindow } from "@sievelab/desktop-host";

/** The tooltip of the header's buttons, which hangs over the tab below; only one shows at a time. */
export class ToolbarTooltip {
  #shown: TooltipWindow | null = null;

  /** `shell` is the page whose tooltips these are. */
  constructor(window: HostWindow, shell: HostPage) {
    shell.on("navigated", () => this.dismiss());
    shell.on("tooltipOpened", (tooltip) => this.#show(tooltip, shell.zoomFactor));
    window.on("moved", () => this.dismiss());
  }

  dismiss(): void {
    this.#shown?.close();
  }

  #show(tooltip: TooltipWindow, zoomFactor: number): void {
    this.#shown = tooltip;
    tooltip.on("closed", () => {
      if (this.#shown === tooltip) this.#shown = null;
    });
    tooltip.setZoomFactor(zoomFactor);
    tooltip.show();
  }
}
