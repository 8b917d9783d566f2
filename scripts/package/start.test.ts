import { spawn } from "node:child_process";
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { beforeEach, expect, onTestFinished, test } from "vitest";
import { writePackage } from "./write-package.ts";

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "package-"));
  // The desktop's program for messages.
  mkdirSync(join(folder, "bin"));
  writeScript(join(folder, "bin/zenity"), `echo "$*" > "${folder}/message"`);
  return () => rmSync(folder, { recursive: true });
});

function writeScript(path: string, script: string): void {
  writeFileSync(path, `#!/bin/sh\n${script}\n`, { mode: 0o755 });
}

/** Makes a package whose program says what it is and how it was started; it ends with its input. */
function makePackage(version: string): string {
  const program = join(folder, "program");
  mkdirSync(program);
  writeScript(
    join(program, "node"),
    `[ "$1" = --version ] || { shift; echo "${version}: $SIEVELAB_PACKAGE $*"; cat; }`,
  );
  const file = join(folder, version);
  writePackage("SieveLab", program, file);
  rmSync(program, { recursive: true });
  return file;
}

function start(file: string, ...parameters: string[]) {
  const child = spawn(file, parameters, {
    env: { PATH: `${folder}/bin:${process.env.PATH}`, XDG_DATA_HOME: join(folder, "data") },
    stdio: ["pipe", "pipe", "ignore"],
  });
  onTestFinished(() => void child.kill());
  return child;
}

/** Starts a package, lets it end and gives what it said. */
function run(file: string, ...parameters: string[]): Promise<string> {
  const child = start(file, ...parameters);
  child.stdin.end();
  return text(child.stdout);
}

const unpacked = () => readdirSync(join(folder, "data/SieveLab/programs"));

test("many first starts at once all run, and leave one program", async () => {
  const file = makePackage("1");
  const starts = Array.from({ length: 5 }, () => run(file, "a b", "c"));
  expect(new Set(await Promise.all(starts))).toEqual(new Set([`1: ${file} a b c\n`]));
  expect(unpacked()).toHaveLength(2);
});

test("what an older version or a killed start unpacked goes once nobody runs it", async () => {
  const older = start(makePackage("1"));
  await new Promise((resolve) => older.stdout.once("data", resolve));
  mkdirSync(join(folder, "data/SieveLab/programs/new.killed"));
  const newer = join(folder, "renamed");
  renameSync(makePackage("2"), newer);
  expect(await run(newer)).toBe(`2: ${newer} \n`);
  expect(unpacked()).toHaveLength(4);
  older.stdin.end();
  await text(older.stdout);
  expect(await run(newer)).toBe(`2: ${newer} \n`);
  expect(unpacked()).toHaveLength(2);
});

test.each<[string, (file: string) => void, string]>([
  ["cannot write", () => writeFileSync(join(folder, "data"), ""), "mkdir"],
  ["is incomplete", (file) => truncateSync(file, statSync(file).size - 20), "unexpected end"],
])("a package that %s says so in a window", async (_, harm, reason) => {
  const file = makePackage("1");
  harm(file);
  expect(await run(file, "--unpack")).toBe("");
  expect(existsSync(join(folder, "message"))).toBe(false);
  expect(await run(file)).toBe("");
  expect(readFileSync(join(folder, "message"), "utf8")).toContain(reason);
});
