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
  if (typeof value === "string") return encodeText(value);
  if (typeof value === "number") return encodeNumber(value);
  if (typeof value === "boolean") return Buffer.from([value ? TRUE : FALSE]);
  if (typeof value !== "object" || value === null) return Buffer.from([NULL]);
  if (Buffer.isBuffer(value)) {
    return Buffer.concat([Buffer.from([(Kind.tag << 5) | BINARY_TAG]), encodeBytes(value)]);
  }
  if (Array.isArray(value)) return encodeEnvelope(Kind.list, value.map(encode));
  const entries = Object.entries(value).filter(([, part]) => part !== undefined);
  return encodeEnvelope(Kind.map, entries.flat().map(encode));
}

function encodeEnvelope(kind: Kind, parts: Buffer[]): Buffer {
  const content = [Buffer.from([(kind << 5) | UNTIL_END]), ...parts, Buffer.from([END])];
  return Buffer.concat([envelopeMark, encodeBytes(Buffer.concat(content))]);
}

/** The browser reads letters beyond ASCII as UTF-16, which has room for half a character too. */
function encodeText(text: string): Buffer {
  const bytes = Buffer.from(text);
  if (bytes.length !== text.length) return encodeBytes(Buffer.from(text, "utf16le"));
  return Buffer.concat([encodeHead(Kind.text, bytes.length), bytes]);
}

function encodeBytes(bytes: Buffer): Buffer {
  return Buffer.concat([encodeHead(Kind.bytes, bytes.length), bytes]);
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
