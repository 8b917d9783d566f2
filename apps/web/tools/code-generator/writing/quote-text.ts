/*
 * How each target language writes a text. What comes out is source code that evaluates to exactly the given
 * text, whatever it holds: no text of the user may become code.
 */

// JSON leaves these as they are; languages and editors take some for line ends or lose them.
const hiddenCharacters = /[\u007f-\u009f\u2028\u2029\ufeff]/g;

const controlCharacter = /\p{Cc}/u;

/** Java refuses a string constant of more than 65,535 bytes. */
const MAX_JAVA_CONSTANT_BYTES = 60_000;

/** AutoIt refuses a line of more than 4,095 characters. */
const MAX_AUTOIT_CHUNK_LENGTH = 1000;

/** Puts U+FFFD for halves of a surrogate pair that stand alone, which UTF-8 cannot hold. */
export function replaceLoneSurrogates(text: string): string {
  return text.replace(/\p{Surrogate}/gu, "\ufffd");
}

function escapeCodeUnit(character: string): string {
  return `\\u${character.charCodeAt(0).toString(16).padStart(4, "0")}`;
}

export function quoteJson(text: string): string {
  return JSON.stringify(text).replace(hiddenCharacters, escapeCodeUnit);
}

/** A constant, or several that the program joins. */
export function quoteJava(text: string): string {
  const constants = splitForJava(text).map(quoteJson);
  return constants.length === 1 ? constants[0]! : `String.join("", ${constants.join(", ")})`;
}

function splitForJava(text: string): string[] {
  const pieces: string[] = [];
  let start = 0;
  let size = 0;
  for (let index = 0; index < text.length; index += 1) {
    const unit = text.charCodeAt(index);
    const unitSize = unit > 0x7ff ? 3 : unit === 0 || unit > 0x7f ? 2 : 1;
    if (size + unitSize > MAX_JAVA_CONSTANT_BYTES) {
      pieces.push(text.slice(start, index));
      start = index;
      size = 0;
    }
    size += unitSize;
  }
  return [...pieces, text.slice(start)];
}

/** Version control changes the line ends of a file, and with them those of a text that holds them as they are. */
function escapeLineEnds(text: string): string {
  return text.replaceAll("\r", "\\r").replaceAll("\n", "\\n");
}

export function quotePhp(text: string): string {
  if (!/[\r\n]/.test(text)) return quotePhpAsTyped(text);
  return `"${escapeLineEnds(text.replace(/["\\$]/g, "\\$&"))}"`;
}

/** With its lines, for a text in which their ends mean nothing. */
export function quotePhpAsTyped(text: string): string {
  return `'${text.replace(/['\\]/g, "\\$&")}'`;
}

export function quoteShell(text: string): string {
  // A script whose own line ends are changed does not run at all, so line feeds may stand as they are.
  if (text.includes("\r")) return `$'${escapeLineEnds(text.replace(/['\\]/g, "\\$&"))}'`;
  return `'${text.replaceAll("'", "'\\''")}'`;
}

export function quoteGo(text: string): string {
  return quoteJson(replaceLoneSurrogates(text));
}

export function quoteRuby(text: string): string {
  return quoteGo(text).replaceAll("#", "\\#");
}

/** For Rust and Swift, whose escapes are `\u{…}`, and for Perl with `\x{…}`. */
export function quoteBraced(text: string, escapeLetter = "u"): string {
  const escaped = replaceLoneSurrogates(text)
    .replace(/["\\]/g, "\\$&")
    .replace(
      /[^ -~]/gu,
      (character) => `\\${escapeLetter}{${character.codePointAt(0)!.toString(16)}}`,
    );
  return `"${escaped}"`;
}

export function quotePerl(text: string): string {
  return quoteBraced(text, "x").replace(/[$@]/g, "\\$&");
}

/** An octal escape for each byte, put together as bytes: joining a million strings holds up the page. */
function escapeBytes(bytes: Uint8Array): string {
  const escapes = new Uint8Array(4 * bytes.length);
  let end = 0;
  for (const byte of bytes) {
    escapes[end++] = 0x5c;
    for (const shift of [6, 3, 0]) escapes[end++] = 0x30 + ((byte >> shift) & 7);
  }
  return new TextDecoder().decode(escapes);
}

/** A raw string; with control characters the bytes of its UTF-8 form, counted, since one may be zero. */
export function quoteCpp(text: string): string {
  const sound = replaceLoneSurrogates(text);
  if (controlCharacter.test(sound)) {
    const bytes = new TextEncoder().encode(sound);
    return `std::string("${escapeBytes(bytes)}", ${bytes.length})`;
  }
  let delimiter = "svlb";
  for (let number = 0; sound.includes(`)${delimiter}"`); number += 1) delimiter = `svlb_${number}`;
  return `R"${delimiter}(${sound})${delimiter}"`;
}

/** The statements that give an AutoIt variable its text: a long one comes in several lines. */
export function assignAutoItString(name: string, text: string, isLocal = true): string {
  const quoted = text.replace(/[^ !#-~]/gu, quoteForAutoIt);
  const chunks: string[] = [];
  let start = 0;
  while (quoted.length - start > MAX_AUTOIT_CHUNK_LENGTH) {
    const chunk = quoted.slice(start, start + MAX_AUTOIT_CHUNK_LENGTH);
    // With an odd number of quotes the cut goes through the form of a character.
    const isWhole = chunk.split('"').length % 2 === 1;
    chunks.push(isWhole ? chunk : chunk.slice(0, chunk.lastIndexOf('"')));
    start += chunks.at(-1)!.length;
  }
  const [first, ...rest] = [...chunks, quoted.slice(start)];
  return [
    `${isLocal ? "Local " : ""}$${name} = "${first}"`,
    ...rest.map((chunk) => `$${name} &= "${chunk}"`),
  ].join("\n");
}

function quoteForAutoIt(character: string): string {
  if (character === '"') return '""';
  const needsNumber =
    controlCharacter.test(character) || /[\u2028\u2029\ufeff\ud800-\udfff]/.test(character);
  if (!needsNumber) return character;
  return character
    .split("")
    .map((unit) => `" & ChrW(${unit.charCodeAt(0)}) & "`)
    .join("");
}

/** Puts a backslash before what would end the text between delimiters; what has one keeps it. */
export function escapeDelimiter(text: string, delimiter: string): string {
  return text.replace(/\\?./gs, (item) =>
    item === delimiter || item === "\\" ? `\\${item}` : item,
  );
}
