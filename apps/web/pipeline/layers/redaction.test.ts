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
  ["4111\u00a01111\u00a01111\u00a01111, 4111.1111.1111.1111", "[CARD], [CARD]"],
  ["AB12 VISA 4111 1111 1111 1111", "AB12 VISA [CARD]"],
  // Other long numbers: IBANs, decimals, times and what parcels have.
  ["DE89 3704 0044 0532 0130 00, GB29NWBK60161331926819", ""],
  ["GB29 NWBK 6016 1331 9268 19, FR76 3000 6000 0112 3456 7890 189", ""],
  ["HU42 1177 3016 1111 1018 0000 0000 and PL61 1090 1014 0000 0712 1981 2874", ""],
  ["0.5432109876543211 1735689600123 20261003123456789 9400 1000 0000 0000 0000 00", ""],
  ["895d24176147283658bbff03ea232187 a07a2674-6979-4390-2d57-ecf6f263dc1f", ""],
  // Scripts without blanks, and endings that are joined on.
  ["문의는 anna@example.com으로 보내세요", "문의는 [EMAIL]으로 보내세요"],
  ["お問い合わせはanna@example.comまで", "お問い合わせは[EMAIL]まで"],
  ["请联系anna@example.com。", "请联系[EMAIL]。"],
  ["jo\u0308rg.müller@example.de, anna@müller.de, иван@пример.рф", "[EMAIL], [EMAIL], [EMAIL]"],
  // Signs right before or behind an address, which web addresses write otherwise.
  ["...anna@example.com- and anna@example.com_1.eml", "...[EMAIL]- and [EMAIL]_1.eml"],
  ["anna@example.com/ben@example.com|eve|ada@example.com", "[EMAIL]/[EMAIL]|eve|[EMAIL]"],
  ["GET /?id=7&email=anna%40example.com&x=1", "GET /?id=7&email=[EMAIL]&x=1"],
  ["/?to=anna%40k%C3%B6ln.de&by=%D0%B8%D0%B2%D0%B0%D0%BD%40example.com", "/?to=[EMAIL]&by=[EMAIL]"],
  ["/?to=%3Canna%40example.com%3E", "/?to=%3C[EMAIL]%3E"],
  // Bounces hold the address of who was written to.
  ["<bounce-anna=example.com@lists.example.org>", "<[EMAIL]>"],
  ["from=<news+7-anna=example.com@example.org>, to=x", "from=<[EMAIL]>, to=x"],
  ["SRS0=HhH=TT=example.com=anna@example.org", "[EMAIL]"],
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
  ["client ::ffff:192.0.2.1:8080", "client ::ffff:[IP]:8080"],
  ["2001:db8::7: connection refused", "[IP]: connection refused"],
  ["MAC=01:00:5e:00:00:01:aa:bb:cc:dd:ee:ff:08:00 SRC=10.0.0.1", "MAC=[MAC] SRC=[IP]"],
  ["ether aa:bb:cc:dd:ee:ff: seen", "ether [MAC]: seen"],
])("nothing private is left of %s", (input, output) => {
  const redact = (text: string, { layer }: (typeof redactPresets)[number]) =>
    applyLayer(text, { key: "preset", ...layer }, engine).output;
  expect(redactPresets.reduce(redact, input)).toBe(output || input);
});
