import { createHash, createPublicKey, type KeyObject, sign, verify } from "node:crypto";

/** What an update feed says of the newest version. */
export interface Offer {
  /** Three numbers with dots. */
  version: string;
  /** Where the file is, as seen from the feed. */
  url: string;
  /** The SHA-512 of the file, as base64. */
  sha512: string;
  /** Signs the version and the digest: neither another file nor an older one can be put in place. */
  signature: string;
}

const members = ["version", "url", "sha512", "signature"] satisfies (keyof Offer)[];

export const isOffer = (value: unknown): value is Offer =>
  typeof value === "object" &&
  value !== null &&
  members.every((name) => typeof Reflect.get(value, name) === "string");

/** Offers a file, with the maker's private Ed25519 key. */
export function makeOffer(version: string, url: string, file: Uint8Array, key: KeyObject): Offer {
  const sha512 = createHash("sha512").update(file).digest("base64");
  const signature = sign(null, getSignedBytes({ version, sha512 }), key).toString("base64");
  return { version, url, sha512, signature };
}

/** Whether the maker has signed an offer. The key is the public one, as base64 of its SPKI form. */
export function isSigned(offer: Offer, publicKey: string): boolean {
  const key = createPublicKey({
    key: Buffer.from(publicKey, "base64"),
    format: "der",
    type: "spki",
  });
  return verify(null, getSignedBytes(offer), key, Buffer.from(offer.signature, "base64"));
}

const getSignedBytes = ({ version, sha512 }: Pick<Offer, "version" | "sha512">) =>
  Buffer.from(`${version}\n${sha512}`);
