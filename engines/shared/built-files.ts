// The files of `engines/built/`. A page's worker has them by their address; Node reads them from the disk,
// which its `fetch` does not.

const isOnDisk = (file: URL) => file.protocol === "file:";

const readFile = (file: URL) => process.getBuiltinModule("node:fs/promises").readFile(file);

export async function compileModule(file: URL): Promise<WebAssembly.Module> {
  return isOnDisk(file)
    ? WebAssembly.compile(await readFile(file))
    : WebAssembly.compileStreaming(fetch(file));
}

/**
 * Loads a file that the build has packed with gzip: the shell hands over a large file as a text, which
 * takes longer than unpacking a small one.
 */
export async function loadPacked(file: URL, type = "application/octet-stream"): Promise<Response> {
  const { ok, body } = isOnDisk(file) ? new Response(await readFile(file)) : await fetch(file);
  if (!ok || !body) throw new Error(`The engine's file ${file} is missing`);
  const unpacked = body.pipeThrough(new DecompressionStream("gzip"));
  return new Response(unpacked, { headers: { "content-type": type } });
}
