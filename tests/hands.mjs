#!/usr/bin/env node
// @ts-check
// Uses the real window with a real keyboard and mouse, on a screen of its own. Tests wait politely for
// what they click; a person doesn't, and faults live in between. After a build:
//
//   tests/hands.mjs start [1280x800] [access.log …]   opens the window for a fresh user
//   tests/hands.mjs again [1280x800] [access.log …]   the same, with what the last user left
//   tests/hands.mjs type 'text' [PAUSE]               70 ms between keys is a good typist, 15 a held key
//   tests/hands.mjs key ctrl+t Escape …               one after the other
//   tests/hands.mjs click X Y [BUTTON]
//   tests/hands.mjs move X Y
//   tests/hands.mjs drag X Y TO_X TO_Y
//   tests/hands.mjs wheel up|down [TIMES]
//   tests/hands.mjs copy 'text'                       into the clipboard
//   tests/hands.mjs look [FILE.png]                   takes a picture of the screen
//   tests/hands.mjs log                               what the program said
//   tests/hands.mjs stop
//
// The environment's HANDS names the folder of a second screen. Debian's packages for all this are xvfb,
// openbox, xdotool, xclip and imagemagick.
import { execFileSync, spawn } from "node:child_process";
import { mkdirSync, openSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir, userInfo } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { root } from "../scripts/run-step.mjs";

const desk = process.env.HANDS ?? join(tmpdir(), `sievelab-hands-${userInfo().uid}`);
const displayFile = join(desk, "display");

/** @param {string} file */
function read(file) {
  try {
    return readFileSync(join(desk, file), "utf8").trim();
  } catch {
    return "";
  }
}

/** @param {() => boolean} isTrue */
async function waitUntil(isTrue) {
  for (const end = Date.now() + 30_000; !isTrue() && Date.now() < end; ) await setTimeout(50);
}

const withDisplay = () => ({ ...process.env, DISPLAY: `:${read("display")}` });

/**
 * @param {string} command
 * @param {...(string | number)} args
 */
function run(command, ...args) {
  execFileSync(command, args.map(String), { env: withDisplay(), stdio: "ignore" });
}

function hasWindow() {
  try {
    run("xdotool", "search", "--onlyvisible", "--name", ".");
    return true;
  } catch {
    return false;
  }
}

/**
 * Starts what goes on after this command has ended.
 * @param {string} name
 * @param {string[]} command
 * @param {NodeJS.ProcessEnv} [env]
 */
function keepRunning(name, [command = "", ...args], env) {
  const log = openSync(join(desk, `${name}.log`), "w");
  const display = name === "screen" ? openSync(displayFile, "w") : "ignore";
  const child = spawn(command, args, { env, detached: true, stdio: ["ignore", log, log, display] });
  child.unref();
  writeFileSync(join(desk, `${name}.pid`), `${child.pid}`);
}

/** @param {string} name */
async function end(name) {
  const id = Number(read(`${name}.pid`));
  rmSync(join(desk, `${name}.pid`), { force: true });
  const signal = (/** @type {NodeJS.Signals | 0} */ kind) => {
    try {
      return process.kill(id, kind);
    } catch {
      return false;
    }
  };
  if (id && signal("SIGTERM")) await waitUntil(() => !signal(0));
}

async function stop() {
  for (const name of ["program", "manager", "screen"]) await end(name);
}

/** @param {string[]} args */
async function open(args) {
  const size = /^\d+x\d+$/.test(args[0] ?? "") ? args.shift() : "1280x800";
  const data = join(desk, "data");
  mkdirSync(data, { recursive: true });
  keepRunning("screen", ["Xvfb", "-displayfd", "3", "-screen", "0", `${size}x24`]);
  await waitUntil(() => read("display") !== "");
  keepRunning("manager", ["openbox"], withDisplay());
  const program = join(root, "apps/desktop/dist/main.js");
  keepRunning("program", [process.execPath, "--enable-source-maps", program, ...args], {
    ...withDisplay(),
    XDG_CONFIG_HOME: data,
  });
  await waitUntil(hasWindow);
  console.log(`The window is there; its page may still be starting. The screen has ${size}.`);
}

/** @type {Record<string, (...args: string[]) => unknown>} */
const verbs = {
  async start(...args) {
    await stop();
    rmSync(desk, { recursive: true, force: true });
    await open(args);
  },
  async again(...args) {
    await stop();
    await open(args);
  },
  type: (text = "", pause = "70") => run("xdotool", "type", "--delay", pause, "--", text),
  key: (...keys) => run("xdotool", "key", "--delay", 70, "--", ...keys),
  move: (x = "", y = "") => run("xdotool", "mousemove", x, y),
  click: (x = "", y = "", button = "1") =>
    run("xdotool", "mousemove", x, y, "sleep", 0.05, "click", button),
  drag(x = "", y = "", toX = "", toY = "") {
    const press = ["mousemove", x, y, "mousedown", 1, "sleep", 0.1];
    run("xdotool", ...press, "mousemove", toX, toY, "sleep", 0.1, "mouseup", 1);
  },
  wheel: (direction = "down", times = "3") =>
    run("xdotool", "click", "--repeat", times, "--delay", 40, direction === "up" ? 4 : 5),
  copy: (text = "") =>
    execFileSync("xclip", ["-selection", "clipboard"], {
      env: withDisplay(),
      input: text,
      stdio: ["pipe", "ignore", "ignore"],
    }),
  look(picture = join(desk, "screen.png")) {
    run("import", "-window", "root", picture);
    console.log(picture);
  },
  log: () => console.log(read("program.log")),
  stop,
};

const [verb = "", ...args] = process.argv.slice(2);
if (!Object.hasOwn(verbs, verb)) {
  console.error(`Use one of: ${Object.keys(verbs).join(", ")}. The head of this file says how.`);
  process.exit(1);
}
await verbs[verb]?.(...args);
