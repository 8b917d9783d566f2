/*
 * No message reaches a page in the middle of a task, and after a key press the browser draws a frame
 * before it delivers any. So a worker can leave a result in memory that it shares with the page.
 */

/** In bytes; a larger result comes by message alone. */
const SIZE = 1 << 20;

/** The memory begins with three words: the request of the result, and where its text lies. */
const HEADER_SIZE = 12;

/** The arrays of a result lie before its text, which only names their places. */
const arrayTypes = {
  Int8Array,
  Uint8Array,
  Uint8ClampedArray,
  Int16Array,
  Uint16Array,
  Int32Array,
  Uint32Array,
  Float32Array,
  Float64Array,
  BigInt64Array,
  BigUint64Array,
};

/** Gives undefined where the page may not share memory. */
export function createResultMemory(): SharedArrayBuffer | undefined {
  return "SharedArrayBuffer" in globalThis ? new SharedArrayBuffer(SIZE) : undefined;
}

/** Leaves the result of a request in the memory, if it has room. */
export function shareResult(memory: SharedArrayBuffer, requestId: number, result: unknown): void {
  let end = HEADER_SIZE;
  const add = ({ buffer, byteOffset, byteLength }: ArrayBufferView) => {
    const start = end;
    end += byteLength;
    if (end <= SIZE) {
      new Uint8Array(memory).set(new Uint8Array(buffer, byteOffset, byteLength), start);
    }
    return { start, byteLength };
  };
  const text = JSON.stringify(result, (_, value) =>
    ArrayBuffer.isView(value) ? { arrayType: value.constructor.name, ...add(value) } : value,
  );
  const place = add(new TextEncoder().encode(text));
  if (end > SIZE) return;
  const header = new Int32Array(memory);
  header[1] = place.start;
  header[2] = place.byteLength;
  Atomics.store(header, 0, requestId);
}

/** Holds up the page until the result of a request is there; null after `limit` milliseconds. */
export function awaitResult<Result>(
  memory: SharedArrayBuffer,
  requestId: number,
  limit: number,
): Result | null {
  const header = new Int32Array(memory);
  const end = performance.now() + limit;
  while (Atomics.load(header, 0) !== requestId) {
    if (performance.now() > end) return null;
  }
  // Copied, since the next result takes this place.
  const read = (start: number, byteLength: number) =>
    new Uint8Array(memory, start, byteLength).slice().buffer;
  return JSON.parse(new TextDecoder().decode(read(header[1]!, header[2]!)), (_, value) => {
    const ArrayType = arrayTypes[value?.arrayType as keyof typeof arrayTypes];
    return ArrayType ? new ArrayType(read(value.start, value.byteLength)) : value;
  });
}
