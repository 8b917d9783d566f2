/** A view of memory that the runtime keeps in its place until the view is disposed. */
interface MemoryView {
  slice(): Int32Array<ArrayBuffer>;
  dispose(): void;
}

/** The class `Sievelab.Helpers` of our assembly; every call may throw what .NET raises. */
export interface DotnetHelpers {
  /**
   * Answers the lengths of five sections, then the sections: positions, first entry of each match,
   * group numbers, capture numbers (possibly none), numbers of the groups that have names.
   */
  RegexMatches(pattern: string, input: string, options: number, isGlobal: boolean): MemoryView;
  /** The names in the pattern of the last `RegexMatches`, in the order of its last section. */
  RegexGroupNames(): string[];
  RegexReplace: Replace;
  /** Answers the replacements alone, joined. */
  RegexListReplace: Replace;
  /** Of the last call that replaced. */
  RegexReplacementCount(): number;
}

type Replace = (
  pattern: string,
  input: string,
  replacement: string,
  options: number,
  isGlobal: boolean,
) => string;

/** The script that starts the runtime, and starts only one. */
export interface DotnetScript {
  dotnet: {
    /** Takes the address of a script, and the content of any other file. */
    withResourceLoader(locate: (type: string, name: string) => string | Promise<Response>): unknown;
    create(): Promise<{
      getAssemblyExports(name: string): Promise<{ Sievelab: { Helpers: DotnetHelpers } }>;
    }>;
  };
}

const ASSEMBLY = "Sievelab.dll";

/** Starts the runtime, whose files `locate` finds by their names. */
export async function startDotnetHelpers(
  { dotnet }: DotnetScript,
  locate: (name: string) => string | Promise<Response>,
): Promise<DotnetHelpers> {
  dotnet.withResourceLoader((_, name) => locate(name));
  const runtime = await dotnet.create();
  return (await runtime.getAssemblyExports(ASSEMBLY)).Sievelab.Helpers;
}
