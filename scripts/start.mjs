// @ts-check
// `npm start`: does the missing set-up, then opens the window. Arguments go on to the program.
import { runProgram } from "./run-program.mjs";

await runProgram("window", "apps/desktop/dist/main.js");
