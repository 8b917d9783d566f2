import { createPageValue } from "../page/index.ts";
import type { Shortcut } from "./shortcut.ts";
import type { CommandName, ShortcutGroup } from "./shortcuts.ts";

interface BindingDetails {
  handler: () => void;
  /** What it does, translated; without one the list of shortcuts leaves it out. */
  description?: string;
  group?: ShortcutGroup;
  /** May share its shortcut with bindings elsewhere in the page; no older one runs after it. */
  allowDuplicateShortcut?: boolean;
}

/** A command and the shortcuts that run it. */
export type ShortcutBinding = BindingDetails &
  ({ shortcut: Shortcut } | { shortcuts: readonly Shortcut[] });

/** One shortcut with its command. */
type ActiveShortcutBinding = BindingDetails & { shortcut: Shortcut };

/** The boundaries around a component, the outermost first. */
export type BoundaryPath = readonly symbol[];

/**
 * "exclusive" hides everything outside its boundary, such as the page behind a dialog; "global" is
 * never hidden.
 */
export type ShortcutScopeMode = "merge" | "exclusive" | "global";

/** What one component has bound. */
interface ShortcutScope {
  bindings: readonly ActiveShortcutBinding[];
  boundaryPath: BoundaryPath;
  mode: ShortcutScopeMode;
}

/** The newest is the last. */
const activeScopes = createPageValue<readonly ShortcutScope[]>([]);

/** Calls the listener after every change of what is bound. */
export const subscribeShortcuts = activeScopes.subscribe;

function encloses(outer: BoundaryPath, inner: BoundaryPath): boolean {
  return outer.every((boundary, index) => boundary === inner[index]);
}

/** Two scopes that no boundary keeps apart can be visible together. */
function canMeet(a: ShortcutScope, b: ShortcutScope, scopes: readonly ShortcutScope[]): boolean {
  if (a.mode === "global" || b.mode === "global") return true;
  return !scopes.some(
    ({ mode, boundaryPath }) =>
      mode === "exclusive" &&
      encloses(boundaryPath, a.boundaryPath) !== encloses(boundaryPath, b.boundaryPath),
  );
}

/** One key must not mean two things; a second binding of a name is a mistake in the program. */
function assertUniqueNames(scope: ShortcutScope, others: readonly ShortcutScope[]): void {
  const scopes = [...others, scope];
  const neighbours = others
    .filter((other) => canMeet(scope, other, scopes))
    .flatMap(({ bindings }) => bindings);
  const names = new Set<string>();
  for (const { shortcut, allowDuplicateShortcut } of scope.bindings) {
    const { name } = shortcut;
    const isTaken = neighbours.some(
      (other) => other.shortcut.name === name && !other.allowDuplicateShortcut,
    );
    if (isTaken && !allowDuplicateShortcut) {
      throw new Error(`Shortcut '${name}' is registered in multiple active scopes`);
    }
    if (names.has(name)) {
      throw new Error(`Shortcut '${name}' is registered multiple times in one scope`);
    }
    names.add(name);
  }
}

/** Makes bindings active until the function that it returns is called. */
export function registerShortcuts(
  bindings: readonly ShortcutBinding[],
  boundaryPath: BoundaryPath,
  mode: ShortcutScopeMode,
): () => void {
  const scope: ShortcutScope = {
    bindings: bindings.flatMap((binding) => {
      const shortcuts = "shortcuts" in binding ? binding.shortcuts : [binding.shortcut];
      const { handler, description, group, allowDuplicateShortcut } = binding;
      return shortcuts.map((shortcut) => ({
        shortcut,
        handler,
        description,
        group,
        allowDuplicateShortcut,
      }));
    }),
    boundaryPath,
    mode,
  };
  assertUniqueNames(scope, activeScopes.get());
  activeScopes.set([...activeScopes.get(), scope]);
  return () => activeScopes.set(activeScopes.get().filter((other) => other !== scope));
}

/** The bindings that no dialog hides, those of the newest scope first. */
export function getActiveShortcutBindings(): ActiveShortcutBinding[] {
  const scopes = activeScopes.get();
  const front = scopes.findLast(({ mode }) => mode === "exclusive");
  return scopes
    .filter(
      ({ mode, boundaryPath }) =>
        !front || mode === "global" || encloses(front.boundaryPath, boundaryPath),
    )
    .toReversed()
    .flatMap(({ bindings }) => bindings);
}

/** Tells whether a dialog or the like hides the bindings of the page. */
export function hasExclusiveShortcutScope(): boolean {
  return activeScopes.get().some(({ mode }) => mode === "exclusive");
}

/**
 * Runs the first active binding whose shortcut fits; `onMatch` is called before.
 *
 * Older bindings of the same shortcut run after it, hidden ones too: Escape in a dialog also reaches
 * what is behind. One that allows duplicates is the last to run.
 */
export function dispatchShortcut(
  matches: (shortcut: Shortcut) => boolean,
  onMatch?: () => void,
): void {
  const found = getActiveShortcutBindings().find(({ shortcut }) => matches(shortcut));
  if (!found) return;
  onMatch?.();
  for (const { bindings } of activeScopes.get().toReversed()) {
    const binding = bindings.find(({ shortcut }) => shortcut.name === found.shortcut.name);
    binding?.handler();
    if (binding?.allowDuplicateShortcut) break;
  }
}

/** Tells whether some part of the page offers a command now, and nothing hides it. */
export function isCommandAvailable(name: CommandName): boolean {
  return getActiveShortcutBindings().some(({ shortcut }) => shortcut.name === name);
}

/** Runs a command as its keys do; nothing while it is not available. */
export function runCommand(name: CommandName): void {
  dispatchShortcut((shortcut) => shortcut.name === name);
}
