// @ts-check
// `npm run bench [name …]`: measures speed as ratios within one run; names choose folders that hold them.
import { runStep } from "./run-step.mjs";
import { setUp } from "./set-up.mjs";

// Native programs are built of what only the build of the engines has otherwise.
const isReady = (await setUp()) && (await runStep("Regex engines", "npm", ["run", "engines"]));
if (!isReady) process.exit(1);
const names = process.argv.slice(2);
const ok = await runStep("Benchmarks", "npx", ["tsx", "scripts/run-benchmarks.ts", ...names], {
  loud: true,
});
process.exit(ok ? 0 : 1);
