import { type ChildProcess, spawn } from "node:child_process";
import type { Readable, Writable } from "node:stream";
import { decode, encode, MESSAGE_HEAD, readContentLength } from "./cbor.ts";

/** In bytes: at a longer message the browser ends, with all windows. */
const LONGEST_MESSAGE = 100 * 2 ** 20;

/**
 * Chromium as a child process, steered over two pipes, so that no other program can connect. Each
 * message tells its length.
 */
export class BrowserPipe {
  readonly #process: ChildProcess;
  readonly #input: Writable;
  #isOpen = true;
  /** Resolves with a text that says how the browser ended, and what it said of a failure. */
  readonly ended: Promise<string>;

  constructor(
    program: string,
    flags: readonly string[],
    env: NodeJS.ProcessEnv,
    onMessage: (message: unknown) => void,
  ) {
    this.#process = spawn(program, flags, {
      env,
      stdio: ["ignore", "ignore", "pipe", "pipe", "pipe"],
      // Ctrl+C in a terminal reaches the whole process group; the browser must outlive the drafts.
      detached: true,
    });
    const [, , errors, input, output] = this.#process.stdio;
    this.#input = input as Writable;
    // Writing to a browser that is about to end is no error of its own: `ended` tells.
    this.#input.on("error", () => {});
    readMessages(output as Readable, onMessage);
    const lastWords = keepTail(errors as Readable);
    this.ended = new Promise((resolve) => {
      const end = (reason: string) => {
        this.#isOpen = false;
        resolve(reason);
      };
      this.#process.on("error", (error) => end(`Chromium could not be started: ${error.message}`));
      this.#process.on("exit", (code, signal) => {
        const reason = `Chromium ended with ${signal ?? `code ${code}`}.`;
        if (code === 0) return end(reason);
        // What a crash left of it would go on writing into its folder.
        this.kill();
        console.error(lastWords());
        end(`${reason}\n\n${lastWords()}`.trim());
      });
    });
  }

  get isOpen(): boolean {
    return this.#isOpen;
  }

  /** False for a message that the browser would not survive. */
  send(message: object): boolean {
    const bytes = encode(message);
    if (bytes.length >= LONGEST_MESSAGE) return false;
    if (this.#isOpen) this.#input.write(bytes);
    return true;
  }

  /** Ends the browser with all its processes. */
  kill(): void {
    const { pid } = this.#process;
    if (!this.#isOpen || pid === undefined) return;
    try {
      process.kill(-pid, "SIGKILL");
    } catch {
      // Nothing of it is left.
    }
  }
}

function readMessages(output: Readable, onMessage: (message: unknown) => void): void {
  let length: number | null = null;
  output.on("error", () => {});
  output.on("readable", () => {
    for (;;) {
      const wanted: number = length ?? MESSAGE_HEAD;
      const bytes: Buffer | null = output.read(wanted);
      // A browser that ends may leave a part of a message.
      if (!bytes || bytes.length < wanted) return;
      if (length === null) length = readContentLength(bytes);
      else {
        length = null;
        onMessage(decode(bytes));
      }
    }
  });
}

/** Keeps the last 2,000 characters that the browser wrote for the case that it fails. */
function keepTail(stream: Readable): () => string {
  let tail = "";
  stream.setEncoding("utf8").on("data", (text: string) => {
    tail = (tail + text).slice(-2000);
  });
  return () => tail;
}
