interface Answer {
  regex?: string | null;
  flags?: string | null;
  delimiter?: string | null;
  substitution?: string | null;
}

/** How long an answer of the quiz is, with both of its delimiters, in UTF-16 code units. */
export function getQuizScore({ regex, flags, delimiter, substitution }: Answer): number {
  const texts = [regex ?? "", flags ?? "", substitution ?? ""];
  return texts.join("").length + 2 * (delimiter ?? "/").length;
}
