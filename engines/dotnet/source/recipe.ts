import { execFileSync } from "node:child_process";
import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import { gzipSync } from "node:zlib";
import type { EngineRecipe, ProductFiles } from "../../build/engine-recipe.ts";
import { joinFromTheRight } from "./join-from-the-right.ts";

const PACKAGE = "blazor";

const REGULAR_EXPRESSIONS = "System.Text.RegularExpressions.wasm";

/** The assemblies that regular expressions load, beside the runtime's core. */
const ASSEMBLIES = new Set(
  [
    "mscorlib",
    "System.Collections",
    "System.Collections.Concurrent",
    "System.Memory",
    "System.Runtime",
    "System.Runtime.InteropServices",
    "System.Text.RegularExpressions",
    "System.Threading",
  ].map((name) => `${name}.wasm`),
);

/** The settings that stand in the loader's script, as far as they are read here. */
interface BootSettings {
  resources: Record<ResourceKind, { name: string; virtualPath?: string }[]>;
}

type ResourceKind =
  "jsModuleNative" | "jsModuleRuntime" | "wasmNative" | "coreAssembly" | "assembly";

const SETTINGS = /(?<=\/\*json-start\*\/)[\s\S]*(?=\/\*json-end\*\/)/;

/** .NET's runtime for the web with its own regular expressions, and our assembly that calls them. */
export const recipe: EngineRecipe = {
  archives: [],
  async build({ packageFolder }) {
    const framework = join(packageFolder(PACKAGE), "release/wwwroot/_framework");
    const loader = readScript(join(framework, "dotnet.js"));
    const [settings] = SETTINGS.exec(loader) ?? [];
    if (!settings) throw new Error("The .NET loader has no settings where they are expected");
    const { resources }: BootSettings = JSON.parse(settings);

    const files: ProductFiles = { "dotnet/Sievelab.dll.packed": gzipSync(compileAssembly()) };
    /** Takes files over under names without the hash that the package gives them. */
    const take = (kind: ResourceKind) =>
      resources[kind]
        .filter(({ virtualPath }) => kind !== "assembly" || ASSEMBLIES.has(virtualPath ?? ""))
        .map(({ name, virtualPath }) => {
          const plainName = virtualPath ?? name.replace(/\.\w+(?=\.\w+$)/, "");
          const path = join(framework, name);
          if (name.endsWith(".js"))
            files[`dotnet/${plainName}`] = keepByteOrderMarks(readScript(path));
          else {
            const file = readFileSync(path);
            const content = plainName === REGULAR_EXPRESSIONS ? joinFromTheRight(file) : file;
            files[`dotnet/${plainName}.packed`] = gzipSync(content);
          }
          return { name: plainName, virtualPath };
        });
    const ourSettings = {
      mainAssemblyName: "Sievelab",
      // Regular expressions have tables of their own for upper and lower case, and need no others.
      globalizationMode: "invariant",
      // An engine that may take all of the memory ends when it is full, instead of raising an error.
      environmentVariables: { MONO_GC_PARAMS: "max-heap-size=512m" },
      runtimeConfig: {
        runtimeOptions: {
          configProperties: { "System.Globalization.PredefinedCulturesOnly": false },
        },
      },
      resources: {
        jsModuleNative: take("jsModuleNative"),
        jsModuleRuntime: take("jsModuleRuntime"),
        wasmNative: take("wasmNative"),
        coreAssembly: take("coreAssembly"),
        assembly: [...take("assembly"), { name: "Sievelab.dll", virtualPath: "Sievelab.dll" }],
      },
    };
    return {
      ...files,
      "dotnet/dotnet.js": loader.replace(SETTINGS, () => JSON.stringify(ourSettings)),
      "licences/dotnet.txt": readFileSync(join(import.meta.dirname, "licences.txt"), "utf8"),
    };
  },
};

/** Reads a script without the name of its source map, which the package lacks. */
function readScript(path: string): string {
  return readFileSync(path, "utf8").replace(/\n\/\/# sourceMappingURL=.*/, "");
}

/** The runtime hands texts over without the mark that they begin with, which a program may need. */
function keepByteOrderMarks(script: string): string {
  return script.replace('TextDecoder("utf-16le")', 'TextDecoder("utf-16le", { ignoreBOM: true })');
}

/** Compiles the C# files against declarations of what they use of the runtime. */
function compileAssembly(): Uint8Array {
  const folder = mkdtempSync(join(tmpdir(), "dotnet-engine-"));
  const listSources = (path: string) =>
    readdirSync(path)
      .filter((file) => file.endsWith(".cs"))
      .map((file) => join(path, file));
  const compile = (assembly: string, ...args: string[]) => {
    const output = join(folder, assembly);
    execFileSync("mcs", [
      "-noconfig",
      "-nologo",
      "-optimize",
      "-target:library",
      `-out:${output}`,
      ...args,
    ]);
    return output;
  };
  try {
    const references = listSources(join(import.meta.dirname, "declarations")).map(
      (source) => `-r:${compile(basename(source).replace(/cs$/, "dll"), "-nowarn:649", source)}`,
    );
    return readFileSync(
      compile("Sievelab.dll", "-unsafe", ...references, ...listSources(import.meta.dirname)),
    );
  } finally {
    rmSync(folder, { recursive: true });
  }
}
