import { readFileSync } from "node:fs";
import { basename, isAbsolute, join, resolve } from "node:path";
import { replaceFileNow, type UnwrittenFiles } from "@sievelab/desktop-host";
import { check } from "@sievelab/schemas";
import * as v from "valibot";
import { isWorkspaceFilePath } from "./workspace-file.ts";

/** A "file" is any file that a tab was opened with, a "workspace" a workspace file. */
export const DOCUMENT_KINDS = ["file", "workspace"] as const;

export type DocumentKind = (typeof DOCUMENT_KINDS)[number];

export interface RecentEntry {
  path: string;
  label: string;
}

const MAX_RECENT = 20;

/** Builds the rules for paths, which depend on the system. */
function createHistorySchema(platform: string) {
  // The jump list of Windows passes paths in double quotes.
  const isUsable = (path: string) =>
    isAbsolute(path) && !(platform === "win32" && path.includes('"'));
  const pathList = v.pipe(v.array(v.pipe(v.string(), v.check(isUsable))), v.maxLength(MAX_RECENT));
  return v.looseObject({ file: pathList, workspace: pathList });
}

/** The documents that the user opened or saved last, newest first. */
export class RecentDocuments {
  readonly #path: string;
  readonly #platform: string;
  readonly #unwritten: UnwrittenFiles;
  readonly #onChange: () => void;
  #history: Record<DocumentKind, string[]> = { file: [], workspace: [] };

  constructor(
    profileFolder: string,
    platform: string,
    unwritten: UnwrittenFiles,
    onChange: () => void,
  ) {
    this.#path = join(profileFolder, "recent-documents.json");
    this.#platform = platform;
    this.#unwritten = unwritten;
    this.#onChange = onChange;
    try {
      const history: unknown = JSON.parse(readFileSync(this.#path, "utf8"));
      if (check(createHistorySchema(platform), history)) this.#history = history;
    } catch {
      // A missing or damaged list only means that nothing is remembered.
    }
  }

  /** The documents with their names; two of one name are told apart by their whole paths. */
  entries(kind: DocumentKind): RecentEntry[] {
    const paths = this.#history[kind];
    const names = paths.map((path) => this.#keyOf(basename(path)));
    return paths.map((path, index) => {
      const isUnique = names.indexOf(names[index]!) === names.lastIndexOf(names[index]!);
      return { path, label: isUnique ? basename(path) : path };
    });
  }

  /** Puts a document first. */
  add(kind: DocumentKind, path: string): void {
    // Workspace files stand among the workspaces alone.
    if (kind === "file" && isWorkspaceFilePath(path)) return;
    const added = resolve(path);
    const paths = this.#history[kind];
    if (paths[0] === added) return;
    const others = paths.filter((other) => this.#keyOf(other) !== this.#keyOf(added));
    this.#set(kind, [added, ...others].slice(0, MAX_RECENT));
    this.#onChange();
  }

  clear(kind: DocumentKind): void {
    this.#set(kind, []);
    this.#onChange();
  }

  /** Drops paths from both lists without reporting a change: the jump list asks for it itself. */
  removePaths(paths: readonly string[]): void {
    if (!paths.length) return;
    const removed = new Set(paths.map((path) => this.#keyOf(path)));
    for (const kind of DOCUMENT_KINDS) {
      this.#history[kind] = this.#history[kind].filter((path) => !removed.has(this.#keyOf(path)));
    }
    this.#save();
  }

  #set(kind: DocumentKind, paths: string[]): void {
    this.#history[kind] = paths;
    this.#save();
  }

  /** Equal for paths that name the same file: Windows ignores letter case. */
  #keyOf(path: string): string {
    return this.#platform === "win32" ? path.toLowerCase() : path;
  }

  #save(): void {
    this.#unwritten.write(this, () => replaceFileNow(this.#path, JSON.stringify(this.#history)));
  }
}
