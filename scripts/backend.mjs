// @ts-check
// `npm run backend`: does the missing set-up, then starts the server for a team, or a trial of it.
import { runProgram } from "./run-program.mjs";

await runProgram("server", "apps/backend/dist/main.js");
