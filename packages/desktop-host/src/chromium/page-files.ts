import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { getContentType } from "../sessions/content-types.ts";
import type { BridgeSettings } from "./wire.ts";

/** What the host itself shows and runs in its pages, read from the folder that was built for it. */
export class PageFiles {
  readonly #folder: string;
  readonly #title: string;
  readonly #icons: string[] = [];
  #bridge: Promise<string> | null = null;

  constructor(folder: string, title: string) {
    this.#folder = folder;
    this.#title = title;
  }

  /** Makes the first answers quicker, while there is nothing to answer yet. */
  warmUp(): void {
    // Node loads its own part for requests and answers, some 50 ms of work, when it is first used.
    void new Response();
  }

  /** Answers the address under which a window's icon can be loaded. */
  addIcon(path: string): string {
    return `/icon/${this.#icons.push(path) - 1}`;
  }

  /** A file of the page that frames a window's views. */
  async readFrameFile({ pathname }: URL): Promise<Response> {
    const icon = pathname.startsWith("/icon/") && this.#icons[Number(pathname.slice(6))];
    if (pathname === "/") return this.#createFrame();
    const path = icon || join(this.#folder, pathname);
    return new Response(await readFile(path), {
      headers: { "content-type": getContentType(path) },
    });
  }

  /** Named at once: until it has a title, the window would show an address. */
  async #createFrame(): Promise<Response> {
    const document = await readFile(join(this.#folder, "frame.html"), "utf8");
    const title = `<title>${this.#title.replace(/[<&]/g, "")}</title>`;
    return new Response(
      document.replace("<title></title>", () => title),
      {
        headers: { "content-type": "text/html; charset=utf-8" },
      },
    );
  }

  /** The script that runs in a view before the page's own, with the shell's bridge inside. */
  async createBridgeScript(settings: BridgeSettings): Promise<string> {
    this.#bridge ??= readFile(join(this.#folder, "bridge.js"), "utf8");
    return `((settings) => {${await this.#bridge}})(${JSON.stringify(settings)})`;
  }
}
