import { guardPointer } from "../pointer-guard.ts";
import type { Connection } from "./connection.ts";

/** Tells the host of dropped files that the page does not take. It alone can learn their paths. */
export function reportDroppedFiles(connection: Connection): void {
  let dropped: File[] = [];
  guardPointer((files) => {
    dropped = files;
    connection.post({ type: "filesDropped", count: files.length });
  });
  connection.on("showDroppedFile", ({ index }) => dropped[index]);
}
