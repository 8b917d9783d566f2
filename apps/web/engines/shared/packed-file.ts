/**
 * Loads a file that the engines' build has packed with gzip: the shell hands over a large file as a
 * text, which takes longer than unpacking a small one.
 */
export async function fetchPacked(url: string, type: string): Promise<Response> {
  const { ok, body } = await fetch(url);
  if (!ok || !body) throw new Error(`The engine's file ${url} is missing`);
  const unpacked = body.pipeThrough(new DecompressionStream("gzip"));
  return new Response(unpacked, { headers: { "content-type": type } });
}
