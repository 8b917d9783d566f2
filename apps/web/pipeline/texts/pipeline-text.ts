import type { PipelineText, PipelineTextBytes } from "../../store/pipeline/index.ts";

/** In UTF-16 code units; a page handles texts up to here without a pause. */
const LONGEST_PLAIN_TEXT = 250_000;

/** Brings a text into the form in which it waits for the next layer. */
export function packText(text: string): PipelineText {
  if (text.length <= LONGEST_PLAIN_TEXT) return text;
  const isCompressed = false;
  return /\p{Surrogate}/u.test(text)
    ? { encoding: "utf-16", bytes: toCodeUnitBytes(text), isCompressed }
    : { encoding: "utf-8", bytes: toUtf8(text), isCompressed };
}

export async function unpackText(text: PipelineText): Promise<string> {
  if (typeof text === "string") return text;
  const bytes = text.isCompressed
    ? await pipeBytes(text.bytes, new DecompressionStream("gzip"))
    : text.bytes;
  return text.encoding === "utf-8"
    ? new TextDecoder("utf-8", { ignoreBOM: true }).decode(bytes)
    : fromCodeUnitBytes(bytes);
}

/** Makes a text several times smaller; a log of 10 MB takes about 200 milliseconds. */
export async function compressText(text: PipelineTextBytes): Promise<PipelineTextBytes> {
  if (text.isCompressed) return text;
  const bytes = await pipeBytes(text.bytes, new CompressionStream("gzip"));
  return { ...text, bytes, isCompressed: true };
}

async function pipeBytes(
  bytes: Uint8Array<ArrayBuffer>,
  stream: CompressionStream | DecompressionStream,
): Promise<Uint8Array<ArrayBuffer>> {
  const piped = new Blob([bytes]).stream().pipeThrough(stream);
  return new Uint8Array(await new Response(piped).arrayBuffer());
}

function toUtf8(text: string): Uint8Array<ArrayBuffer> {
  // Most texts have one byte for each sign; that much room is made in a fraction of the time.
  const bytes = new Uint8Array(text.length);
  const encoder = new TextEncoder();
  return encoder.encodeInto(text, bytes).read === text.length ? bytes : encoder.encode(text);
}

function toCodeUnitBytes(text: string): Uint8Array<ArrayBuffer> {
  const units = new Uint16Array(text.length);
  for (let index = 0; index < text.length; index++) units[index] = text.charCodeAt(index);
  return new Uint8Array(units.buffer);
}

function fromCodeUnitBytes({ buffer }: Uint8Array<ArrayBuffer>): string {
  const units = new Uint16Array(buffer);
  // Each unit is an argument of a call, of which there cannot be any number.
  const step = 8192;
  let text = "";
  for (let start = 0; start < units.length; start += step) {
    text += String.fromCharCode(...units.subarray(start, start + step));
  }
  return text;
}
