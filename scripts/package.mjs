// @ts-check
// `npm run package [FILE]`: does the missing set-up, then puts the whole program into one file. What goes to
// people must speak all languages.
import { resolve } from "node:path";
import { root, runStep } from "./run-step.mjs";
import { setUp } from "./set-up.mjs";

if (!(await setUp())) process.exit(1);
const [name] = process.argv.slice(2);
const file = name ? resolve(process.env.INIT_CWD ?? "", name) : resolve(root, "dist/SieveLab");
const isMade =
  (await runStep("Translations", "npx", ["tsx", "scripts/texts/list-texts.ts"])) &&
  (await runStep("Package", "npx", ["tsx", "scripts/package/make-package.ts", file]));
if (isMade) console.log(`The program is in ${file}.`);
process.exit(isMade ? 0 : 1);
