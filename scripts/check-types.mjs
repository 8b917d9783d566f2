// @ts-check
// `npm run types`: the whole repository, then the parts that must do without a page or without Node.
import { runStep } from "./run-step.mjs";

const projects = [
  { title: "Types", path: "tsconfig.json" },
  { title: "Types of the parser, on the bare language", path: "packages/regex-parser" },
  { title: "Types of the shell, without a page", path: "apps/desktop" },
];

const results = await Promise.all(
  projects.map(({ title, path }) => runStep(title, "npx", ["tsc", "-p", path])),
);
process.exit(results.every(Boolean) ? 0 : 1);
