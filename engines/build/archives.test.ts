/*
 * Checks provideArchives against a fresh temporary folder for each test, passed in place of the
 * default one. The archive described here has the hash of a short text, so a small file can stand
 * for it and nothing is downloaded.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { provideArchives } from "./archives.ts";
import type { SourceArchive } from "./engine-recipe.ts";

const archive: SourceArchive = {
  file: "library_1.0.orig.tar.gz",
  // Of the text "sound".
  sha256: "dd29442deca69f52c50006b831cb216edf78a7da33748f0a80ff19f2ebe57ecd",
  package: "library",
  kind: "source",
  release: "trixie",
};

let folder: string;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "archives-"));
});

afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

test("an archive is used only when it is the expected one", async () => {
  writeFileSync(join(folder, archive.file), "sound");
  await provideArchives([archive], () => {}, folder);
  // The file exists, so no fetch is tried; the hash is compared again on every call, not only
  // after a download.
  writeFileSync(join(folder, archive.file), "tampered");
  await expect(provideArchives([archive], () => {}, folder)).rejects.toThrow(
    /library_1\.0\.orig\.tar\.gz is not the expected one/,
  );
});

test("a machine without a package client is told what to put where", async () => {
  // The folder is empty, so no program can be found by name, and the archive is missing as well.
  vi.stubEnv("PATH", folder);
  const failure = expect(provideArchives([archive], () => {}, folder)).rejects;
  await failure.toThrow(`Put them into ${folder}`);
  await failure.toThrow('library_1.0.orig.tar.gz (Debian "trixie", source package library)');
});
