// Writes one draft after another and says the number of each one that is safe, until it is killed.
import { restoreSession } from "../session/restore-session.ts";
import { createContent, createDraft } from "./drafts.ts";

/** Stands in the draft and in the index, so that a kill can catch either of them half-written. */
const long = "x".repeat(300_000);

const { session } = await restoreSession(process.argv[2]!);
const tab = session.state.tabs[0] ?? (await session.add("svlb://editor/"));
const { workspace } = await session.loadTab(tab);
for (let number = Number(workspace?.regex ?? 0) + 1; ; number++) {
  const content = createContent({ regex: `${number}`, substString: long });
  await session.checkpoint(tab.id, createDraft({ workspace: content, workspaceTitle: long }));
  process.stdout.write(`${number}\n`);
}
