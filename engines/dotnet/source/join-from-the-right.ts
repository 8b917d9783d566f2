import { createHash } from "node:crypto";

/** The regular expressions of blazor 10.0.19. All numbers below hold for them alone. */
const KNOWN_ASSEMBLY = "f162e1ca036974375944a1123bdbd3251b2356dd91d2c9e3ee1a4afa7c502dc2";

/** The method that joins two parts of a pattern, with its header; the size of its code stands in there. */
const JOIN = { start: 139_848, end: 139_979, codeSizeAt: 4, headerSize: 12 };

/** The place in that method where all is dealt with that needs no joining. */
const BEFORE_JOINING = JOIN.start + 93;

/** Where the table of methods has the address of that method. */
const ADDRESS_OF_JOIN = 237_764;

/** Free room behind the last method. */
const ROOM = { start: 372_108, address: 0x5cc94 };

// Instructions, with what they name in this assembly.
const PATTERN = 0x02;
const LEFT = 0x03;
const RIGHT = 0x04;
const KIND_OF = [0x7b, 0xea, 0x03, 0x00, 0x0a];
const LEFT_OF = [0x7b, 0xf0, 0x03, 0x00, 0x0a];
const RIGHT_OF = [0x7b, 0x06, 0x04, 0x00, 0x0a];
const CALL_JOIN = [0x28, 0xe9, 0x03, 0x00, 0x0a];
const JOINED = 0x18;
const SKIP_UNLESS_EQUAL = 0x33;
const RETURN = 0x2a;

/** Joins the left part's own left one with the join of all others. */
const REGROUP = [
  [PATTERN, LEFT, ...LEFT_OF],
  [PATTERN, LEFT, ...RIGHT_OF, RIGHT, ...CALL_JOIN],
  [...CALL_JOIN, RETURN],
].flat();

/**
 * Lets the search without backtracking read (ab)c as a(bc). It asks the first of two joined parts which of several
 * matches comes first, and one that is joined itself gives the wrong answer: `<.*?x?>` went on to the last bracket,
 * and `a?b` left out matches.
 */
export function joinFromTheRight(assembly: Uint8Array): Uint8Array {
  if (createHash("sha256").update(assembly).digest("hex") !== KNOWN_ASSEMBLY) {
    throw new Error("blazor has other regular expressions, in which the method must be found anew");
  }
  const method = Buffer.concat([
    assembly.subarray(JOIN.start, BEFORE_JOINING),
    Uint8Array.of(LEFT, ...KIND_OF, JOINED, SKIP_UNLESS_EQUAL, REGROUP.length, ...REGROUP),
    assembly.subarray(BEFORE_JOINING, JOIN.end),
  ]);
  method.writeUInt32LE(method.length - JOIN.headerSize, JOIN.codeSizeAt);

  const mended = Buffer.from(assembly);
  method.copy(mended, ROOM.start);
  mended.writeUInt32LE(ROOM.address, ADDRESS_OF_JOIN);
  return mended;
}
