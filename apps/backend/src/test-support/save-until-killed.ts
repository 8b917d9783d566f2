import { writeSync } from "node:fs";
import { openOwnBackend } from "../own-backend.ts";

// Names every workspace whose save was answered, until somebody ends this process.
const backend = await openOwnBackend(process.argv[2] ?? "", "sievelab");
const workspace = { editorMode: "text-pipeline", initialInput: "", layers: [] };
const body = JSON.stringify({ ...workspace, permalinkFragment: null });
for (;;) {
  const request = new Request("http://127.0.0.1/api/workspace", { method: "POST", body });
  const { permalinkFragment } = await (await backend.fetch(request)).json();
  writeSync(1, `${permalinkFragment}\n`);
}
