import { constants, mkdirSync, openSync, rmSync, statSync } from "node:fs";
import { connect, createServer, type Server, type Socket } from "node:net";
import { setTimeout } from "node:timers/promises";

/** What one start of the program tells the one that runs already. */
export interface Start {
  arguments: readonly string[];
  workingFolder: string;
}

/** False when the program is about to end: the other start then waits for that and goes on itself. */
type TakeStart = (start: Start) => boolean;

type Answer = "handed-over" | "ending" | "unanswered" | "nobody";

export interface SingleInstance {
  /** Lets the next start be the first again. */
  release(): void;
}

/** How long the start that runs already may take to answer, in milliseconds; it may be at work. */
const ANSWER_LIMIT = 5000;

/** How often a start looks whether the one before it has ended, in milliseconds. */
const ENDING_INTERVAL = 100;

/** How long starts may dispute who is the first, in milliseconds. */
const DISPUTE_LIMIT = 5000;

/**
 * Makes this start the only one for a user-data folder, or hands it over to the one that runs. Both
 * meet at a socket in that folder, which only its owner can reach. Fails when the folder cannot be
 * used.
 */
export async function becomeSingleInstance(
  folder: string,
  start: Start,
  onSecondStart: TakeStart,
): Promise<SingleInstance | "handed-over" | "unanswered"> {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const path = getShortPath(folder, "instance.sock");
  for (let end = Date.now() + DISPUTE_LIMIT; Date.now() < end; ) {
    const server = await listen(path, onSecondStart);
    if (server) return { release: () => void server.close() };
    const answer = await reach(path, start);
    if (answer === "ending") {
      await setTimeout(ENDING_INTERVAL);
      end = Date.now() + DISPUTE_LIMIT;
    } else if (answer === "nobody") {
      await removeAbandoned(path);
    } else {
      return answer;
    }
  }
  throw new Error(`The socket in ${folder} can be neither used nor removed.`);
}

/** The system cuts a socket's path after some hundred bytes; this one is short for every folder. */
function getShortPath(folder: string, name: string): string {
  return `/proc/self/fd/${openSync(folder, constants.O_RDONLY | constants.O_DIRECTORY)}/${name}`;
}

/** Null when the path is taken. */
function listen(path: string, onSecondStart: TakeStart): Promise<Server | null> {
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

function receive(socket: Socket, onSecondStart: TakeStart): void {
  let text = "";
  socket.setEncoding("utf8");
  socket.on("error", () => {});
  socket.on("data", (part) => {
    text += part;
  });
  socket.on("end", () => {
    const isTaken = text === "" || onSecondStart(JSON.parse(text));
    socket.end(isTaken ? "handed-over" : "ending");
  });
}

/** Without a start it only asks whether somebody listens. */
function reach(path: string, start?: Start): Promise<Answer> {
  return new Promise((resolve) => {
    const socket = connect(path, () => socket.end(start ? JSON.stringify(start) : ""));
    socket.setTimeout(ANSWER_LIMIT, () => {
      resolve("unanswered");
      socket.destroy();
    });
    socket.on("data", (answer) => resolve(String(answer) === "ending" ? "ending" : "handed-over"));
    socket.on("error", () => resolve("nobody"));
    socket.on("close", () => resolve("nobody"));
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
  } catch (error) {
    if (!isTaken(error)) throw error;
    await setTimeout(20);
    const since = statSync(lock, { throwIfNoEntry: false })?.mtimeMs ?? Number.POSITIVE_INFINITY;
    if (Date.now() - since > 3000) rmSync(lock, { recursive: true, force: true });
    return;
  }
  try {
    if ((await reach(path)) === "nobody") rmSync(path, { force: true });
  } finally {
    rmSync(lock, { recursive: true, force: true });
  }
}

function isTaken(error: unknown): boolean {
  return error instanceof Error && "code" in error && error.code === "EEXIST";
}
