import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { listFiles } from "./list-files.ts";
import { root } from "./run-step.mjs";

/** One line of a benchmark: `ratio` compares two times of the same run, so it holds on any machine. */
interface Measurement {
  name: string;
  ratio: number;
  note: string;
}

/** Every `bench.ts` of the repository; it exports `bench()`. */
function findBenchmarks(names: string[]): string[] {
  return ["packages", "apps", "engines"]
    .flatMap((folder) => listFiles(folder))
    .filter((path) => path.endsWith("/bench.ts"))
    .filter((path) => names.length === 0 || names.some((name) => path.includes(name)))
    .sort();
}

for (const path of findBenchmarks(process.argv.slice(2))) {
  console.log(`\n${path}`);
  const module: { bench(): Promise<Measurement[]> } = await import(
    pathToFileURL(join(root, path)).href
  );
  try {
    for (const { name, ratio, note } of await module.bench()) {
      console.log(`  ${ratio.toFixed(2).padStart(8)}  ${name} (${note})`);
    }
  } catch (error) {
    // Most of all, a language that the machine lacks, with which an engine would be compared.
    console.log(`  not measured: ${error instanceof Error ? error.message : error}`);
    process.exitCode = 1;
  }
}
