/*
 * Checks that `decodeText` recovers short texts from their bytes alone, with no encoding named to
 * it. One table holds texts in many older encodings, the other Western texts that must not be
 * mistaken for one of those. Both go through `read`, which hands the bytes over in small pieces.
 */
import { expect, test } from "vitest";
import { decodeText } from "./decode-text.ts";

/** Reads a text whose pieces end in the middle of its letters. */
function read(bytes: Uint8Array): Promise<string> {
  // Passed on uncalled: each call gives a new generator that starts again at the first byte.
  async function* cut() {
    // Seven is odd, so two-byte letters get parted: the 16 bytes of the Big5 row come as 7, 7 and
    // 2, and the first cut falls inside the fourth letter.
    for (let start = 0; start < bytes.length; start += 7) {
      yield Uint8Array.from(bytes.subarray(start, start + 7));
    }
  }
  return decodeText(cut, 1000);
}

// The encoding only names the test; what is compared is the text. Base64 keeps the bytes as they
// are, whatever this source is saved in.
test.each([
  ["shift_jis", "エラー: ファイルが見つかりません", "g0eDiYFbOiCDdINAg0ODi4KqjKmCwoKpguiC3IK5gvE="],
  ["euc-jp", "設定を保存しました。", "wN/E6qTyyt3CuKS3pN6kt6S/oaM="],
  ["iso-2022-jp", "件名: 会議の資料", "GyRCN29MPhsoQjogGyRCMnE1RCROO3FOQRsoQg=="],
  ["gb18030", "错误：找不到文件 data.txt", "tO3O86O61dKyu7W9zsS8/iBkYXRhLnR4dA=="],
  ["big5", "錯誤：找不到檔案", "v/m7fqFHp+Sko6jswMmu1w=="],
  ["euc-kr", "오류: 파일을 찾을 수 없습니다", "v8C3+TogxsTAz8C7IMOjwLsgvPYgvvi9wLTPtNk="],
  ["windows-1251", "Ошибка: файл не найден", "zvjo4ergOiD04OnrIO3lIO3g6eTl7Q=="],
  ["koi8-u", "Не вдалося відкрити файл", "7sUg18TBzM/T0SDXpsTL0snUySDGwcrM"],
  ["ibm866", "Ошибка чтения диска", "juiooaqgIOfipa2o7yCkqOGqoA=="],
  [
    "windows-1253",
    "Άγνωστο σφάλμα: το αρχείο δεν βρέθηκε",
    "ouPt+fP07yDz9tzr7OE6IPTvIOHx9+Xf7yDk5e0g4vHd6Ofq5Q==",
  ],
  ["windows-1255", "שגיאה 500: הקובץ לא נמצא", "+eLp4OQgNTAwOiDk9+Xh9SDs4CDw7vbg"],
  ["windows-1256", "خطأ: لم يتم العثور على الملف", "ztjDOiDh4yDtyuMgx+Hay+bRINrh7CDH4ePh3Q=="],
  ["windows-874", "ไม่พบแฟ้ม", "5MHovrrhv+nB"],
  [
    "windows-1250",
    "Příliš žluťoučký kůň úpěl ďábelské ódy",
    "UPjtbGmaIJ5sdZ1vdehr/SBr+fIg+nDsbCDv4WJlbHNr6SDzZHk=",
  ],
  ["iso-8859-2", "Zażółć gęślą jaźń", "WmG/87PmIGfqtmyxIGphvPE="],
  [
    "windows-1254",
    "Geçersiz dosya adı: işlem başarısız",
    "R2XnZXJzaXogZG9zeWEgYWT9OiBp/mxlbSBiYf5hcv1z/Xo=",
  ],
])("a short text says by its letters that it is %s", async (_, text, bytes) => {
  expect(await read(Buffer.from(bytes, "base64"))).toBe(text);
});

test.each([
  ["Portuguese", "Não é possível: opções inválidas, instalação e informações"],
  [
    "French",
    "\u00ab\u00a0O\u00f9 est l'\u00e9t\u00e9\u00a0?\u00a0\u00bb \u00ab\u00a0L\u00e0\u00a0\u00bb",
  ],
  ["Icelandic", "Það þarf að skrá þig út"],
  ["names of many countries", "Müller, Søren, García, João, Zoë, Ñúñez, Åse"],
])("a Western text is taken for no other: %s", async (_, text) => {
  // Node writes one byte for each character here, which loses nothing only while all of them lie
  // below U+0100; a new row must keep to that.
  expect(await read(Buffer.from(text, "latin1"))).toBe(text);
  // The same text as UTF-8, where “é” is the two bytes C3 A9 instead of the single E9.
  expect(await read(Buffer.from(text))).toBe(text);
});
