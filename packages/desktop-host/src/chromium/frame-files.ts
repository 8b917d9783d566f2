import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import { getContentType } from "../sessions/content-types.ts";
import { buildFrameScript, readFrameFile } from "./page-scripts.ts";

const fonts = dirname(
  createRequire(import.meta.url).resolve("@fontsource-variable/source-sans-3/package.json"),
);

/** The files of the page that frames a window's views. */
export class FrameFiles {
  readonly #icons: string[] = [];
  #script: Promise<string> | null = null;

  /** Builds the page's script, best while the browser starts. */
  prepare(): Promise<string> {
    this.#script ??= buildFrameScript();
    return this.#script;
  }

  /** Answers the address under which a window's icon can be loaded. */
  addIcon(path: string): string {
    return `/icon/${this.#icons.push(path) - 1}`;
  }

  async read({ pathname }: URL): Promise<Response> {
    const path = pathname === "/" ? "/frame.html" : pathname;
    const type = path.startsWith("/icon/") ? "image/png" : getContentType(path);
    return new Response(await this.#readBody(path), { headers: { "content-type": type } });
  }

  async #readBody(path: string): Promise<string | Buffer<ArrayBuffer>> {
    if (path === "/frame.html" || path === "/frame.css") return readFrameFile(path);
    if (path === "/frame.js") return this.prepare();
    if (path.startsWith("/fonts/")) return readFile(join(fonts, path.slice("/fonts/".length)));
    const icon = this.#icons[Number(path.slice("/icon/".length))];
    return path.startsWith("/icon/") && icon ? readFile(icon) : "";
  }
}
