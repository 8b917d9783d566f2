/*
 * Saves the same small workspace again and again to the database that the first argument names,
 * and prints the fragment of each save that succeeded, one to a line.
 */
import { writeSync } from "node:fs";
import { createBackend } from "../backend.ts";
import { openDatabase } from "../database/open-database.ts";

// Names every workspace whose save was answered, until somebody ends this process.
const database = await openDatabase(process.argv[2] ?? "");
const backend = createBackend(database, "sievelab", () => {});
const workspace = { editorMode: "text-pipeline", initialInput: "", layers: [] };
const body = JSON.stringify({ ...workspace, permalinkFragment: null });
for (;;) {
  const answer = await backend.request("/api/workspace", { method: "POST", body });
  // A synchronous write leaves no printed name in a buffer that a kill would lose.
  if (answer.ok) writeSync(1, `${(await answer.json()).permalinkFragment}\n`);
}
