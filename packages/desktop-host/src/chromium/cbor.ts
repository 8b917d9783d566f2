/**
 * The browser's binary form of its messages, a part of CBOR (RFC 8949). It takes files as they are,
 * where JSON would need them as text that both sides convert.
 */

/** The kinds of values, as the upper three bits of their first byte have them. */
const Kind = {
  whole: 0,
  negative: 1,
  bytes: 2,
  text: 3,
  list: 4,
  map: 5,
  tag: 6,
  other: 7,
} as const;
type Kind = (typeof Kind)[keyof typeof Kind];

/** What the lower five bits say of the number that follows the first byte. */
const FOUR_BYTES = 26;
const EIGHT_BYTES = 27;
const UNTIL_END = 31;

const END = 0xff;
const FALSE = 0xf4;
const TRUE = 0xf5;
const NULL = 0xf6;

/** Marks bytes that are no text. */
const BINARY_TAG = 22;
/** Marks the bytes of a map or list, which thereby tell their length. */
const ENVELOPE_TAG = 24;
const envelopeMark = Buffer.from([(Kind.tag << 5) | 24, ENVELOPE_TAG]);

/** How many bytes stand before the content of a message: the mark, and the head of its bytes. */
export const MESSAGE_HEAD = envelopeMark.length + 5;

/** How many bytes follow the head of a message. */
export function readContentLength(head: Buffer): number {
  return head.readUInt32BE(MESSAGE_HEAD - 4);
}

/** Writes what JSON could write too, and buffers. */
export function encode(value: unknown): Buffer {
  const parts: Buffer[] = [];
  write(value, parts);
  // Only once: a long text would be copied again for each map around it.
  return Buffer.concat(parts);
}

/** Appends a value's bytes, and gives their number. */
function write(value: unknown, parts: Buffer[]): number {
  if (typeof value === "string") return writeText(value, parts);
  if (typeof value === "number") return append(encodeNumber(value), parts);
  if (typeof value === "boolean") return append(Buffer.from([value ? TRUE : FALSE]), parts);
  if (typeof value !== "object" || value === null) return append(Buffer.from([NULL]), parts);
  if (Buffer.isBuffer(value)) {
    return append(Buffer.from([(Kind.tag << 5) | BINARY_TAG]), parts) + writeBytes(value, parts);
  }
  if (Array.isArray(value)) return writeEnvelope(Kind.list, value, parts);
  const entries = Object.entries(value).filter(([, part]) => part !== undefined);
  return writeEnvelope(Kind.map, entries.flat(), parts);
}

function writeEnvelope(kind: Kind, values: unknown[], parts: Buffer[]): number {
  const head = encodeHead(Kind.bytes, 0);
  const headLength = append(envelopeMark, parts) + append(head, parts);
  let length = append(Buffer.from([(kind << 5) | UNTIL_END]), parts);
  for (const value of values) length += write(value, parts);
  length += append(Buffer.from([END]), parts);
  head.writeUInt32BE(length, 1);
  return headLength + length;
}

/** The browser reads letters beyond ASCII as UTF-16, which has room for half a character too. */
function writeText(text: string, parts: Buffer[]): number {
  const bytes = Buffer.from(text);
  if (bytes.length !== text.length) return writeBytes(Buffer.from(text, "utf16le"), parts);
  return append(encodeHead(Kind.text, bytes.length), parts) + append(bytes, parts);
}

function writeBytes(bytes: Buffer, parts: Buffer[]): number {
  return append(encodeHead(Kind.bytes, bytes.length), parts) + append(bytes, parts);
}

function append(bytes: Buffer, parts: Buffer[]): number {
  parts.push(bytes);
  return bytes.length;
}

function encodeNumber(value: number): Buffer {
  if ((value | 0) === value) {
    return value < 0 ? encodeHead(Kind.negative, -1 - value) : encodeHead(Kind.whole, value);
  }
  const bytes = Buffer.from([(Kind.other << 5) | EIGHT_BYTES, 0, 0, 0, 0, 0, 0, 0, 0]);
  bytes.writeDoubleBE(value, 1);
  return bytes;
}

function encodeHead(kind: Kind, number: number): Buffer {
  const head = Buffer.from([(kind << 5) | FOUR_BYTES, 0, 0, 0, 0]);
  head.writeUInt32BE(number, 1);
  return head;
}

/** Reads one value. */
export function decode(bytes: Buffer): unknown {
  return new Reader(bytes).read();
}

class Reader {
  readonly #bytes: Buffer;
  #position = 0;

  constructor(bytes: Buffer) {
    this.#bytes = bytes;
  }

  read(): unknown {
    const first = this.#take(1).readUInt8();
    const kind = first >> 5;
    const detail = first & 31;
    if (kind === Kind.map) return this.#readMap();
    if (kind === Kind.list) return [...this.#readToEnd()];
    if (kind === Kind.other) {
      if (detail === EIGHT_BYTES) return this.#take(8).readDoubleBE();
      return first === NULL ? null : first === TRUE;
    }
    const number = this.#readNumber(detail);
    if (kind === Kind.whole) return number;
    if (kind === Kind.negative) return -1 - number;
    if (kind === Kind.text) return this.#take(number).toString();
    if (kind === Kind.bytes) return this.#take(number).toString("utf16le");
    // What is marked are bytes.
    const length = this.#readNumber(this.#take(1).readUInt8() & 31);
    return number === ENVELOPE_TAG ? this.read() : this.#take(length);
  }

  #readMap(): Record<string, unknown> {
    const parts = [...this.#readToEnd()];
    const map: Record<string, unknown> = {};
    for (let index = 0; index < parts.length; index += 2)
      map[String(parts[index])] = parts[index + 1];
    return map;
  }

  *#readToEnd(): Iterable<unknown> {
    while (this.#bytes[this.#position] !== END) yield this.read();
    this.#position++;
  }

  #readNumber(detail: number): number {
    if (detail < 24) return detail;
    if (detail === EIGHT_BYTES) return Number(this.#take(8).readBigUInt64BE());
    const size = 2 ** (detail - 24);
    return this.#take(size).readUIntBE(0, size);
  }

  #take(size: number): Buffer {
    const start = this.#position;
    this.#position += size;
    return this.#bytes.subarray(start, this.#position);
  }
}
