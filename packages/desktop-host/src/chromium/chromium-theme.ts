import type { HostTheme, ThemeSource } from "../desktop-host.ts";
import { Events } from "../shared/events.ts";
import type { FramePage } from "./frame-page.ts";
import type { FrameTheme } from "./wire.ts";

/** The theme as the browser learns it from the system, or as the application chose it. */
export class ChromiumTheme extends Events<{ changed: undefined }> implements HostTheme {
  #source: ThemeSource = "system";
  #system: FrameTheme = {
    isDark: false,
    prefersReducedTransparency: false,
    prefersHighContrast: false,
  };
  readonly #frames = new Set<FramePage>();
  /** The browser started in a theme that the application had chosen, and takes it for the system's. */
  #isSystemUnknown: boolean | null = null;

  get source(): ThemeSource {
    return this.#source;
  }

  /** What the windows are told; "system" leaves it to the browser. */
  get shown(): ThemeSource {
    if (this.#source !== "system" || !this.#isSystemUnknown) return this.#source;
    return this.#system.isDark ? "dark" : "light";
  }

  get shouldUseDark(): boolean {
    return this.#source === "system" ? this.#system.isDark : this.#source === "dark";
  }

  get prefersReducedTransparency(): boolean {
    return this.#system.prefersReducedTransparency;
  }

  get prefersHighContrast(): boolean {
    return this.#system.prefersHighContrast;
  }

  setSource(source: ThemeSource): void {
    this.#change(() => {
      this.#source = source;
    });
    for (const frame of this.#frames) this.#emulate(frame);
  }

  /**
   * Gives a window the theme, before it draws anything, and hears from it what the system prefers.
   */
  addFrame(frame: FramePage): void {
    this.#isSystemUnknown ??= this.#source !== "system";
    this.#frames.add(frame);
    void frame.session.ended.then(() => this.#frames.delete(frame));
    frame.on("theme", ({ theme }) => this.#hear(theme));
    if (this.shown !== "system") this.#emulate(frame);
  }

  #hear(theme: FrameTheme): void {
    // While the application has its own choice, the page reports that one.
    const isDark = this.#source === "system" ? theme.isDark : this.#system.isDark;
    this.#change(() => {
      this.#system = { ...theme, isDark };
    });
  }

  /** Reaches the views too, whose style sheets then follow. */
  #emulate(frame: FramePage): void {
    const { shown } = this;
    const features = shown === "system" ? [] : [{ name: "prefers-color-scheme", value: shown }];
    frame.session.post("Emulation.setEmulatedMedia", { features });
    // The developer tools take the emulation back when they open; the frame must not follow that.
    void frame.call("setTheme", shown).catch(() => {});
  }

  #change(change: () => void): void {
    const before = this.#describe();
    change();
    if (this.#describe() !== before) this.emit("changed", undefined);
  }

  #describe(): string {
    const { shouldUseDark, prefersReducedTransparency, prefersHighContrast } = this;
    return [shouldUseDark, prefersReducedTransparency, prefersHighContrast].join();
  }
}
