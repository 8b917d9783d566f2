import { mkdirSync, rmSync, statSync } from "node:fs";
import { connect, createServer, type Server, type Socket } from "node:net";
import { join } from "node:path";

/** What one start of the program tells the one that runs already. */
export interface Start {
  arguments: readonly string[];
  workingFolder: string;
}

export interface SingleInstance {
  /** Lets the next start be the first again. */
  release(): void;
}

/**
 * Makes this start the only one for a user-data folder, or hands it over to the one that runs and
 * answers null. Both meet at a socket in that folder, which only its owner can reach.
 */
export async function becomeSingleInstance(
  folder: string,
  start: Start,
  onSecondStart: (start: Start) => void,
): Promise<SingleInstance | null> {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const path = join(folder, "instance.sock");
  for (;;) {
    const server = await listen(path, onSecondStart);
    if (server) return { release: () => void server.close() };
    if (await reach(path, start)) return null;
    await removeAbandoned(path);
  }
}

/** Null when the path is taken. */
function listen(path: string, onSecondStart: (start: Start) => void): Promise<Server | null> {
  const server = createServer({ allowHalfOpen: true }, (socket) => receive(socket, onSecondStart));
  return new Promise((resolve, reject) => {
    server.once("error", (error: NodeJS.ErrnoException) =>
      error.code === "EADDRINUSE" ? resolve(null) : reject(error),
    );
    server.listen(path, () => {
      // The socket alone need not keep the process alive.
      server.unref();
      resolve(server);
    });
  });
}

function receive(socket: Socket, onSecondStart: (start: Start) => void): void {
  let text = "";
  socket.setEncoding("utf8");
  socket.on("error", () => {});
  socket.on("data", (part) => {
    text += part;
  });
  socket.on("end", () => {
    socket.end("received");
    if (text) onSecondStart(JSON.parse(text));
  });
}

/** False when nobody listens any more. Without a start it only asks. */
function reach(path: string, start?: Start): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(path, () => socket.end(start ? JSON.stringify(start) : ""));
    socket.on("data", () => resolve(true));
    socket.on("error", () => resolve(false));
    socket.on("close", () => resolve(false));
  });
}

/**
 * Removes the socket that a killed start left behind. Only one start at a time may do so: another
 * could remove what the first has put in its place meanwhile.
 */
async function removeAbandoned(path: string): Promise<void> {
  const lock = `${path}.lock`;
  try {
    mkdirSync(lock);
  } catch {
    await new Promise((resolve) => setTimeout(resolve, 20));
    const since = statSync(lock, { throwIfNoEntry: false })?.mtimeMs ?? Number.POSITIVE_INFINITY;
    if (Date.now() - since > 3000) rmSync(lock, { recursive: true, force: true });
    return;
  }
  try {
    if (!(await reach(path))) rmSync(path, { force: true });
  } finally {
    rmSync(lock, { recursive: true, force: true });
  }
}
