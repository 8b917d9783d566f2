/** How many code units a word needs before it may be misspelt; shorter ones would find anything. */
const FORGIVEN_LENGTH = 4;

/** Cuts a text into its words, without accents and in lower case. */
function normalizeSearchWords(text: string): string[] {
  const plain = text.normalize("NFKD").replace(/\p{M}/gu, "").toLocaleLowerCase();
  return plain.match(/[\p{L}\p{N}]+/gu) ?? [];
}

/** Whether one letter was added, left out or replaced, or two neighbours swapped; or nothing. */
function isOneEditAway(typed: string, word: string): boolean {
  let start = 0;
  while (start < typed.length && typed[start] === word[start]) start++;
  switch (typed.length - word.length) {
    case 0:
      return (
        typed.slice(start + 1) === word.slice(start + 1) ||
        (typed[start] === word[start + 1] &&
          typed[start + 1] === word[start] &&
          typed.slice(start + 2) === word.slice(start + 2))
      );
    case 1:
      return typed.slice(start + 1) === word.slice(start);
    case -1:
      return typed.slice(start) === word.slice(start + 1);
    default:
      return false;
  }
}

/** Tells whether a text has every word of the query, as a part of a word or with one slip. */
export function matchesQuery(query: string, text: string): boolean {
  const typedWords = normalizeSearchWords(query);
  const words = normalizeSearchWords(text);
  return (
    typedWords.length > 0 &&
    typedWords.every((typed) =>
      words.some(
        (word) =>
          word.includes(typed) || (typed.length >= FORGIVEN_LENGTH && isOneEditAway(typed, word)),
      ),
    )
  );
}
