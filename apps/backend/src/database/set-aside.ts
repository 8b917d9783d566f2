import { randomUUID } from "node:crypto";
import { readdirSync, renameSync, rmSync, statSync } from "node:fs";
import { basename, dirname, join } from "node:path";

/** What the database engine keeps beside a file: changes to it, and who reads them. */
export const CHANGES = ["-journal", "-wal"];
const COMPANIONS = ["", ...CHANGES, "-shm"];

/** Files whose rows have still to come back, and those that gave all they could. */
const UNREADABLE = ".unreadable-";
const DAMAGED = ".damaged-";

/** In bytes; undefined without a file. */
export const getSize = (path: string) => statSync(path, { throwIfNoEntry: false })?.size;

/** Makes place for another database, and tells where this one is kept. */
export function setAside(path: string): string {
  const place = `${path}${UNREADABLE}${randomUUID()}`;
  move(path, place);
  return place;
}

/** Where to save while a newer version's file is in use: that version takes back what lies aside. */
export const getStandIn = (path: string) => `${path}${UNREADABLE}stand-in`;

/** Lists what earlier versions of this program have set aside, too. */
export const listAside = (path: string) => list(path, UNREADABLE);

/** Keeps a damaged file that has nothing more to give, and tells where. */
export function keepDamaged(file: string): string {
  const place = file.replace(UNREADABLE, DAMAGED);
  move(file, place);
  return place;
}

export function deleteFile(path: string): void {
  for (const end of COMPANIONS) rmSync(path + end, { force: true });
}

/** Deletes all that was ever set aside. */
export function deleteAside(path: string): void {
  for (const file of [...list(path, UNREADABLE), ...list(path, DAMAGED)]) deleteFile(file);
}

function move(path: string, target: string): void {
  for (const end of COMPANIONS) {
    if (getSize(path + end) !== undefined) renameSync(path + end, target + end);
  }
}

function list(path: string, kind: string): string[] {
  const folder = dirname(path);
  const names = readdirSync(folder).filter((name) => name.startsWith(basename(path) + kind));
  return names
    .filter((name) => !/-(journal|wal|shm)$/.test(name))
    .map((name) => join(folder, name));
}
