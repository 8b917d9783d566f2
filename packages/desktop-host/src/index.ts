export { type ChromiumHostOptions, createChromiumHost } from "./chromium/chromium-host.ts";
export * from "./desktop-host.ts";
export { MemoryHost } from "./memory/memory-host.ts";
export type { MemoryPage, MemoryView } from "./memory/memory-page.ts";
export { MemoryUpdates } from "./memory/memory-services.ts";
export type { MemoryWindow } from "./memory/memory-window.ts";
export type { SendRequest } from "./sessions/session.ts";
export {
  type FileContents,
  isMissing,
  renameForGood,
  replaceFile,
  replaceFileNow,
} from "./system/replace-file.ts";
export { UnwrittenFiles } from "./system/unwritten-files.ts";
