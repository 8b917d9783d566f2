/*
 * Older programs write a byte or two for each letter, and what they mean by it depends on the country.
 * Read in a wrong way, a text has letters that no language puts so often, or so close to each other.
 */

interface Writing {
  /** As the platform calls them. */
  encodings: readonly string[];
  /** Letters beyond ASCII, the most frequent first; one text for each language, or for all that share them. */
  letters: readonly string[];
  /** How the letters go with those of ASCII: as their neighbours in a word, apart from them, or without words. */
  kind: "latin" | "other" | "wide";
}

const writings: readonly Writing[] = [
  {
    encodings: ["windows-1252"],
    letters: [
      "äüößé",
      "éàèêôîçâùûëœïüÿæ",
      "óáíúñéü",
      "àèòùéìó",
      "ãçáíéóõúêâàôü",
      "éëïóöèüê",
      "äöåàéü",
      "æøåéóòôê",
      "ðáíæóþöúýé",
      "óàéíèçòúïü",
      "áéíúó",
    ],
    kind: "latin",
  },
  {
    encodings: ["windows-1250", "iso-8859-2"],
    letters: ["íářčéýžěšůúóňťď", "łżąęśóćńź", "áéíóöőúüű", "áíčýťúéžľšóôäňĺďŕ", "čšžćđ", "ăţîşâ"],
    kind: "latin",
  },
  { encodings: ["windows-1254"], letters: ["ışçüğöâîû"], kind: "latin" },
  { encodings: ["windows-1257"], letters: ["šėųįąžčūę", "āēīšļūņķžģč", "äõüöžš"], kind: "latin" },
  {
    encodings: ["windows-1251", "koi8-u", "ibm866", "iso-8859-5"],
    letters: ["аеонитрсвкпдлмузябічігйьжцшјфыъхющњљєћїђэёґџѝ"],
    kind: "other",
  },
  {
    encodings: ["windows-1253", "iso-8859-7"],
    letters: ["αοετινσρμηπκυςίλδγήέόάχωθφύώβξζψϊϋΐΰ"],
    kind: "other",
  },
  { encodings: ["windows-1255"], letters: ["יותלהמרשאנבקדפעחסםגכןטצזךץף"], kind: "other" },
  {
    encodings: ["windows-1256", "iso-8859-6"],
    letters: ["الرنمدتيوهبسفعةشحخقکصزجطكپأگذإضغىثظچئءآؤـژ"],
    kind: "other",
  },
  {
    encodings: ["windows-874"],
    letters: ["า่อรมก้นเงดัลตีบแไยสวขิทหจพคปืะชำูใ์ถฟุ็โผณซึญภธษๆฉฐศฏฝฮ๊ฆฎฒฬฤฑฺฅ"],
    kind: "other",
  },
  {
    encodings: ["shift_jis", "euc-jp"],
    letters: [
      "ーのますでしをンはにトルがせるイんいスたてックれフなシき。リさりプタラドデとョか定、ァあアバロジレテ用数ィグブセこサ使コパキオ行みメエ名らく指表ムマ合示う力ポけ文要ェ字ケウ列効出カ設不一よ失ュだめ値変時無もつっ",
    ],
    kind: "wide",
  },
  {
    encodings: ["gb18030"],
    letters: [
      "的用。，件文不数在：为无个有中法字是时使出一行符定名选项式表（）置以或可目输于到标对能要将设和指录作列本入值据示参进程如存号已包错分类效器了命令取后信新被果接上前制型模误息过大序除没未、格所您支配间引认户同务组",
    ],
    kind: "wide",
  },
  {
    encodings: ["big5"],
    letters: [
      "的。用，檔：定不案在使無有「」式為數法個時字選指中設是目項一出名位列以行入元輸或取示要可標到於如號作將件稱本錯值新資者已能結和錄程組存區會除格表令後符分訊）（動顯誤果對效未提引前來開所、預重變執置支請沒則版了",
    ],
    kind: "wide",
  },
  {
    encodings: ["euc-kr"],
    letters: [
      "다이니을지에수습는를하로없시자가일의스정합용파서할음사기리트인은한션않어있터오위문대으그만값드상옵제보해함입작아름부치데표력실프면모패전여형고나식바크명버경행되업소된설키요들도열디중과구출변블개세야거성목록",
    ],
    kind: "wide",
  },
];

/** How surprising a character is, in bits. */
const cost = {
  ascii: 5,
  guillemet: 6,
  punctuation: 11,
  /** Of a language that is written with the same letters and a few of its own. */
  foreignLetter: 11,
  rareIdeograph: 14,
  capital: 4,
  capitalInWord: 12,
  /** A letter whose neighbour belongs to another writing, or in a Latin word another letter beyond ASCII. */
  misplaced: 5,
  strange: 20,
  /** What is written with other letters than those of ASCII has whole words of them, not single letters. */
  otherWord: 4,
};

/** Of the letters in a Latin word, one in eight is beyond ASCII. */
const leastCost = { latin: 5, other: 2, wide: 3.5 };

const guillemet = /[«»]/;
const punctuation = /[\u00a0“”„‚‘’–—…•·°§©®™€×¿¡ºª]/;
const ideograph = /[\u3040-\u30ff\u4e00-\u9fff\uac00-\ud7a3\uff01-\uff5e]/;

function getSignCost(character: string): number {
  if (guillemet.test(character)) return cost.guillemet;
  return punctuation.test(character) ? cost.punctuation : cost.strange;
}

function measureSurprise(
  text: string,
  letters: string,
  relatives: string,
  kind: Writing["kind"],
): number {
  const ranks = new Map([...letters].map((letter, rank) => [letter, rank]));
  let total = 0;
  let previous: "none" | "ascii" | "small" | "capital" = "none";
  for (const character of text) {
    if (character <= "\x7f") {
      const isLetter = /[a-z]/i.test(character);
      total += cost.ascii;
      if (isLetter && kind !== "latin" && previous !== "none" && previous !== "ascii") {
        total += cost.misplaced;
      }
      previous = isLetter ? "ascii" : "none";
      continue;
    }
    const small = character.toLowerCase();
    const rank = ranks.get(small);
    const isKnown = rank !== undefined || relatives.includes(small);
    if (!isKnown) {
      if (kind === "wide" && ideograph.test(character)) {
        total += cost.rareIdeograph;
        if (previous === "ascii") total += cost.misplaced;
        if (previous === "none") total += cost.otherWord;
        previous = "small";
      } else {
        total += getSignCost(character);
        previous = "none";
      }
      continue;
    }
    total += rank === undefined ? cost.foreignLetter : leastCost[kind] + Math.log2(rank + 1);
    const isCapital = small !== character;
    if (isCapital) total += previous === "small" ? cost.capitalInWord : cost.capital;
    const isMisplaced =
      kind === "latin" ? previous === "small" || previous === "capital" : previous === "ascii";
    if (isMisplaced) total += cost.misplaced;
    if (kind !== "latin" && previous === "none") total += cost.otherWord;
    previous = isCapital ? "capital" : "small";
  }
  return total;
}

/** By so much, in bits, another encoding must fit better than that of Western Europe. */
const ADVANTAGE = 12;

/** How many bytes are looked at: far more than it takes. */
const SAMPLE_LENGTH = 4000;

/** Takes from a text the letters beyond ASCII with their neighbours. */
async function takeSample(chunks: AsyncIterable<Uint8Array>): Promise<Uint8Array> {
  const sample: number[] = [];
  let previous = 0x20;
  let distance = Number.POSITIVE_INFINITY;
  for await (const chunk of chunks) {
    for (const byte of chunk) {
      if (byte > 0x7f) {
        if (distance > 2) sample.push(previous);
        distance = 0;
      } else distance++;
      if (distance <= 2) sample.push(byte);
      previous = byte;
    }
    if (sample.length > SAMPLE_LENGTH) break;
  }
  return Uint8Array.from(sample.slice(0, SAMPLE_LENGTH));
}

/** Tells what a text that is no UTF-8 is encoded in; null for one that was damaged before. */
export async function guessEncoding(chunks: AsyncIterable<Uint8Array>): Promise<string | null> {
  const sample = await takeSample(chunks);
  // The signs in place of its lost letters are UTF-8 themselves.
  const isDamaged = sample.some(
    (byte, index) => byte === 0xef && sample[index + 1] === 0xbf && sample[index + 2] === 0xbd,
  );
  return isDamaged ? null : guessFromSample(sample);
}

function guessFromSample(bytes: Uint8Array): string {
  let best = { encoding: "windows-1252", surprise: Number.POSITIVE_INFINITY };
  for (const { encodings, letters, kind } of writings) {
    for (const encoding of encodings) {
      const text = new TextDecoder(encoding).decode(bytes);
      const relatives = kind === "latin" ? letters.join("") : "";
      for (const own of letters) {
        const advantage = encoding === "windows-1252" ? ADVANTAGE : 0;
        const surprise = measureSurprise(text, own, relatives, kind) - advantage;
        if (surprise < best.surprise) best = { encoding, surprise };
      }
    }
  }
  return best.encoding;
}
