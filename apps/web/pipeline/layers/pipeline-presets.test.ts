/*
 * Runs every ready-made layer on the PCRE2 engine and compares the whole output with an expected
 * text. The samples mix what must be found with lookalikes that must stay, and redacting and
 * extracting share them, so both are held to the same matches. A table keyed by the English label
 * joins presets and samples; one test keeps the two in step, the other runs them.
 */
import { openEngine } from "@sievelab/engines/open-engine";
import { expect, test } from "vitest";
import { applyLayer } from "../operations/apply-layer.ts";
import { extractPresets, filterPresets, redactPresets, textPresets } from "./pipeline-presets.ts";

const presets = [...textPresets, ...redactPresets, ...extractPresets, ...filterPresets];
/**
 * Opened once for all tests, which works because every preset has this flavor.
 */
const engine = await openEngine("pcre2");

const addresses = "Ping 10.0.0.255. Not 10.0.0.256, 1.2.3.4.5 or v1.2.3.4; 127.0.0.1:80";
/**
 * 12:30:45 has too few groups for an address without a double colon, and a::b::c has two double
 * colons.
 */
const longAddresses = "[2001:db8::7]:80 ::1, ::ffff:10.0.0.1 and 12:30:45 or a::b::c";
/**
 * The first two have 16 digits in groups. The others have 12 and 20, just outside the accepted 13
 * to 19.
 */
const cardNumbers = "4111 1111 1111 1111, 5500-0000-0000-0004; 123456789012, 12345678901234567890";
const mail = "<ada.l+x@mail.example.org>, EVE@EXAMPLE.COM, éva@c.de, a..b@c.de. Not @home or a@b";
/**
 * The fourth mixes colon and hyphen, and the fifth has only five pairs.
 */
const hardware =
  "00:1a:2B:3c:4d:5e 00-1A-2b-3C-4d-5E 001a.2b3c.4d5e 00:1a-2b:3c:4d:5e 00:1a:2b:3c:4d";

/**
 * Each line also has 500 in its path, 401 behind the status and 502 in the agent, so a pattern
 * that took these digits from anywhere would keep wrong lines.
 */
const access = (status: number, agent = "curl") =>
  `10.0.0.1 - ada [10/Oct/2025:13:55:36 +0000] "GET /500 HTTP/1.1" ${status} 401 "${agent} 502 "\n`;
const accessLog = [200, 404, 502, 500, 499].map((status) => access(status)).join("");
/**
 * Each message repeats [error] and [warn] in its text, so only the first bracket may decide.
 */
const message = (severity: string) => `2025/10/10 13:55:36 [${severity}] 7#7: [error] *1 [warn]\n`;
const errorLog = ["info", "warn", "error", "crit", "notice", "emerg"].map(message).join("");

/**
 * Extracted texts end with a line break, since one is written behind every match, the last
 * included.
 */
const examples: Record<string, [input: string, output: string]> = {
  "Collapse spaces and tabs": ["a \t b\n  c", "a b\n c"],
  "Normalize line endings to LF": ["a\r\nb\rc\n\r\n", "a\nb\nc\n\n"],
  "Redact credit-card candidates": [
    cardNumbers,
    "[CARD], [CARD]; 123456789012, 12345678901234567890",
  ],
  "Redact email addresses": [mail, "<[EMAIL]>, [EMAIL], [EMAIL], [EMAIL]. Not @home or a@b"],
  "Redact IPv4": [addresses, "Ping [IP]. Not 10.0.0.256, 1.2.3.4.5 or v1.2.3.4; [IP]:80"],
  "Redact IPv6": [longAddresses, "[[IP]]:80 [IP], [IP] and 12:30:45 or a::b::c"],
  "Redact MAC addresses": [hardware, "[MAC] [MAC] [MAC] 00:1a-2b:3c:4d:5e 00:1a:2b:3c:4d"],
  "Extract credit-card candidates": [cardNumbers, "4111 1111 1111 1111\n5500-0000-0000-0004\n"],
  "Extract email addresses": [
    mail,
    "ada.l+x@mail.example.org\nEVE@EXAMPLE.COM\néva@c.de\na..b@c.de\n",
  ],
  "Extract HTTP(S) URLs": [
    "See https://a.example/b_(c)?d=1, (http://e.example/f) or ftp://g. HTTPS://H.EXAMPLE!",
    "https://a.example/b_(c)?d=1\nhttp://e.example/f\nHTTPS://H.EXAMPLE\n",
  ],
  "Extract IPv4": [addresses, "10.0.0.255\n127.0.0.1\n"],
  "Extract IPv6": [longAddresses, "2001:db8::7\n::1\n::ffff:10.0.0.1\n"],
  "Extract MAC addresses": [hardware, "00:1a:2B:3c:4d:5e\n00-1A-2b-3C-4d-5E\n001a.2b3c.4d5e\n"],
  "Extract ISO dates": [
    "2025-02-28, 2025-13-01, 2024-12-31T23:59:00Z and 12025-01-01",
    "2025-02-28\n2024-12-31\n",
  ],
  "Extract UUIDs": [
    "id=123E4567-e89b-12d3-a456-426614174000; 123e4567-e89b-12d3-a456-4266141740001",
    "123E4567-e89b-12d3-a456-426614174000\n",
  ],
  "Extract hash candidates (32/40/64 hex)": [
    `${"a1".repeat(16)} ${"B2".repeat(20)} ${"c3".repeat(32)} ${"d4".repeat(17)}`,
    `${"a1".repeat(16)}\n${"B2".repeat(20)}\n${"c3".repeat(32)}\n`,
  ],
  "Keep NGINX 4xx requests": [accessLog, access(404) + access(499)],
  "Keep NGINX 5xx requests": [accessLog, access(502) + access(500)],
  "Keep NGINX errors": [errorLog, message("error") + message("crit") + message("emerg")],
  "Keep NGINX warnings": [errorLog, message("warn")],
  "Keep NGINX info messages": [errorLog, message("info")],
};

test("every preset has an example", () => {
  // Both sides are sorted because the order of the table is free. A preset without a sample fails,
  // and so does a sample whose preset was renamed or removed.
  expect(presets.map(({ getLabel }) => getLabel()).toSorted()).toEqual(
    Object.keys(examples).toSorted(),
  );
});

test.each(presets.map(({ getLabel, layer }) => [getLabel(), layer] as const))(
  "%s",
  (label, layer) => {
    const [input, output] = examples[label]!;
    // Presets have no key, so a made-up one completes the layer.
    expect(applyLayer(input, { key: "preset", ...layer }, engine).output).toBe(output);
  },
);
