// @ts-check
// `npm run team`: does the missing set-up, then opens the window that connects to a team's server.
import { runProgram } from "./run-program.mjs";

await runProgram("team-window", "apps/desktop/.cache/main.js");
