import { openEngine } from "@sievelab/engines/open-engine";
import { expect, test } from "vitest";
import { applyLayer } from "../operations/apply-layer.ts";
import { redactPresets } from "./pipeline-presets.ts";

const engine = await openEngine("pcre2");

test.each([
  // A date, an amount or another number right before or behind a card.
  ["03.10.2026 4111 1111 1111 1111 EUR 49,90", "03.10.2026 [CARD] EUR 49,90"],
  ["order 1000234 4111111111111111 paid", "order 1000234 [CARD] paid"],
  ["2026-10-03 4111-1111-1111-1111", "2026-10-03 [CARD]"],
  ["4111 1111 1111 1111 12/2027", "[CARD] 12/2027"],
  ["3782 822463 10005, 378282246310005", "[CARD], [CARD]"],
  // The national cards of India and Turkey.
  ["8171 9999 2766 0000, 9792-0303-9444-0796", "[CARD], [CARD]"],
  // Scripts without blanks, and endings that are joined on.
  ["문의는 anna@example.com으로 보내세요", "문의는 [EMAIL]으로 보내세요"],
  ["お問い合わせはanna@example.comまで", "お問い合わせは[EMAIL]まで"],
  ["请联系anna@example.com。", "请联系[EMAIL]。"],
  ["jörg.müller@example.de, anna@müller.de", "[EMAIL], [EMAIL]"],
  // What stands around an address stays.
  ["VALUES ('anna@example.com', 'Anna')", "VALUES ('[EMAIL]', 'Anna')"],
  ["user=anna@example.com ip=", "user=[EMAIL] ip="],
  ["-anna@example.com +ben@example.com", "-[EMAIL] +[EMAIL]"],
  ["|anna@example.com|o'brien@example.com|", "|[EMAIL]|[EMAIL]|"],
  // Apache, ssh and firewalls write addresses like this.
  [
    "[client 2001:db8::7:54321] [client ::1:49542] AH00126",
    "[client [IP]:54321] [client [IP]:49542] AH00126",
  ],
  ["2001:db8::7: connection refused", "[IP]: connection refused"],
  ["MAC=01:00:5e:00:00:01:aa:bb:cc:dd:ee:ff:08:00 SRC=10.0.0.1", "MAC=[MAC] SRC=[IP]"],
  ["ether aa:bb:cc:dd:ee:ff: seen", "ether [MAC]: seen"],
])("nothing private is left of %s", (input, output) => {
  const redact = (text: string, { layer }: (typeof redactPresets)[number]) =>
    applyLayer(text, { key: "preset", ...layer }, engine).output;
  expect(redactPresets.reduce(redact, input)).toBe(output);
});
