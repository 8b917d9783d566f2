/*
 * Holds sample answers for the quiz tasks, listed under a title and written the way people write a
 * regex, together with the helpers that turn such a literal into a full `QuizSolution`.
 * `readAnswer` takes the literal apart, and `completeAnswer` fills the fields that the literal has
 * no place for. Many wrong answers are near misses, so a change to one character can move an
 * answer to another list: over `dingding`, `/ding/gi` finds two matches, but `/(ding)+/gi` finds
 * one.
 */
import type { QuizSolution } from "@sievelab/schemas";

/**
 * Keeps each backslash as it is typed. In a plain string `"\d"` would be just `d`, and a plain
 * template would not even accept the `\1` of a back reference. A `$1` stays as it is too, since
 * only `${` starts an insertion.
 */
const { raw } = String;

/** Fills in what an answer leaves out. */
export const completeAnswer = (answer: Partial<QuizSolution>): QuizSolution => ({
  ...{ regex: "", flags: "", delimiter: "/", substitution: "" },
  ...answer,
});

/** Reads `/regex/flags` or `s/regex/substitution/flags`. */
export function readAnswer(literal: string): QuizSolution {
  // Cuts at every slash, also at an escaped one, so no sample may have a slash inside its pattern
  // or substitution. `/\d+/gm` gives an empty command, the pattern `\d+` and the rest `gm`; `s/
  // {2,}/ /g` gives `s`, the pattern ` {2,}`, one space and `g`.
  const [command, regex, ...rest] = literal.split("/");
  // The closing slash is needed even without flags: `/x/` gives empty flags, but `/x` would give
  // `undefined`, which would replace the default of `completeAnswer` instead of leaving it in
  // place. The substitution of a plain `/regex/flags` is not named here at all, so there the
  // default does hold. The delimiter is `/` in both forms, which is the default too.
  return completeAnswer(
    command === "s" ? { regex, substitution: rest[0], flags: rest[1] } : { regex, flags: rest[0] },
  );
}

/**
 * Right answers as people write them, and what they get wrong. Others are fair: they differ from the model
 * answer only where the task says nothing.
 */
export const answers: Record<string, { right: string[]; wrong: string[]; fair?: string[] }> = {
  "A first digit": {
    right: [raw`/[0-9]/`, raw`/\d+/gm`, raw`/.*\d.*/`],
    wrong: [raw`/[1-9]/`, raw`/\w/`, raw`/\d*/`, raw`/\d$/`, raw`/\b\d/`],
  },
  "How often does it ring?": {
    right: ["/ding/gim", "/[Dd][Ii][Nn][Gg]/g", "/(?i)ding/g"],
    wrong: ["/ding/g", "/i/gi", "/di/gi", "/.ing/gi", "/(ding)+/gi", raw`/\bding\b/gi`],
  },
  "The cat alone": {
    right: [raw`/(?<!\w)cat(?!\w)/g`, raw`/\b(cat)\b/gm`],
    wrong: ["/cat/g", raw`/cat\b/g`, raw`/\bcat/g`, "/ cat /g", raw`/\bcats?\b/g`],
  },
  "Just a year": {
    right: ["/^[0-9]{4}$/", raw`/^\d\d\d\d$/gm`, raw`/\A\d{4}\z/`],
    wrong: ["/^....$/", raw`/^\w{4}$/`, raw`/^19\d\d$/`, raw`/^(19|20)\d\d$/`, "/^[1-9]{4}$/"],
  },
  "Mind the gaps": {
    right: ["s/ {2,}/ /g", raw`s/\h+/ /g`, "s/( )+/$1/g"],
    wrong: ["s/  / /g", raw`s/\s+/ /g`, raw`s/\s{2,}/ /g`, "s/ +//g"],
  },
  "Grey or gray": {
    right: ["/gr[ea]y/gm", raw`/\bgr[ae]y\b/g`],
    wrong: ["/gr.y/g", "/gr[a-e]y/g", "/gr[a,e]y/g", "/gr[^o]y/g", "/g.[ae]y/g", "/gr[ae]?y/g"],
  },
  "What time is it?": {
    right: [raw`/(\d\d?):(\d\d)/`, raw`/\b([01]?\d|2[0-3]):([0-5]\d)\b/g`],
    wrong: [raw`/(\w+):(\w+)/`, raw`/(\S+):(\d+)/`, raw`/(\d+).(\d+)/`, raw`/(\d*):(\d*)/`],
    fair: [raw`/(\d+):(\d.)/`],
  },
  "A colour for the web": {
    right: ["/^#([0-9a-fA-F]{3}|[0-9a-fA-F]{6})$/", raw`/^#[\da-f]{3}([\da-f]{3})?$/gi`],
    wrong: [
      ...[raw`/^#([\da-f]{3})+$/i`, "/^#([^g]{3})+$/", "/^#([0-f]{3}){1,2}$/"],
      ...[raw`/#([\da-f]{3}){1,2}$/i`, raw`/^#[\da-f]{3,6}$/i`, raw`/^#(\w{3}){1,2}$/`],
    ],
  },
  "First things first": {
    right: ["s/^(.*), (.*)$/$2 $1/gm", raw`s/([^,\n]+), (.+)/$2 $1/g`],
    wrong: [raw`s/(\w+), (\w+)/$2 $1/g`, "s/([^,]+), (.+)/$2 $1/g", "s/(.+),(.+)/$2 $1/g"],
    fair: ["/(.*), (.+)/g", "/(.+), (.*)/g"],
  },
  "In other words": {
    right: ['/".*?"/gs', raw`/"[\s\S]*?"/g`, raw`/(")[^"]*\1/g`],
    wrong: ['/".*"/gs', '/"[^"]+"/g', raw`/"[\w\s]*"/g`, raw`/"\D*?"/g`, `/["'][^"']*["']/g`],
    fair: ['/"[^"]*./g'],
  },
  "Twice is too much": {
    right: [raw`/\b(\w+)\s\1\b/gi`, raw`/(?i)\b([a-z]+) \1\b/`],
    wrong: [
      ...[raw`/the the\b/i`, raw`/(the) \1\b/i`, raw`/(...) \1\b/i`, raw`/\b(.+) \1\b/i`],
      ...[raw`/\b(\w+) \1/i`, raw`/\b(\w+) \1\s/i`, raw`/\b(\w+)\W+\1\b/i`, raw`/(\w+) \1\b/i`],
    ],
    fair: [raw`/\b(\S+) \1\b/i`],
  },
  "The last four": {
    right: [raw`s/\d(?=\d{4,})/•/g`, raw`s/[0-9](?=\d\d\d\d)/*/gm`],
    wrong: [raw`s/\d{12}/************/`, raw`s/\d+(?=\d{4})/*/g`, raw`s/\d(?=\d{4}$)/*/g`],
  },
  "What does it cost?": {
    right: [raw`/(?<=\$)\d+(\.\d\d)?/g`, raw`/\$\K[\d.]+\b/g`],
    wrong: [
      ...[raw`/\$\K\S+\b/g`, raw`/\$\K[\d.]+/g`, raw`/(?<=\$)\d+(.\d+)?/g`],
      ...[raw`/\$\d+(\.\d+)?/g`, raw`/\$\K\w+(\.\w+)?/g`],
    ],
    fair: [raw`/\$\K\d+(\.\w+)?/g`, raw`/\$\K\d+(\.\d.)?/g`, raw`/\$\K\d+(\.\d+)*/g`],
  },
  "Read the settings": {
    right: [raw`/^(\S+)\s*=\s*(\S+)(?:\s+#\s+(.*))?$/gm`, raw`/^(\w+) = (.+?)(?: # (.+))?$/`],
    wrong: [raw`/^(\w+) = (\w+)(?: # (.+))?/`, raw`/^(\w+) = (\S+)( # (.+))?/`],
    fair: [
      raw`/^(\S+) = (\S+)(?: # (.+))?/`,
      raw`/^(\w+).= (\S+)(?: # (.+))?/`,
      raw`/^(\w+) =.(\S+)(?: # (.+))?/`,
      raw`/^(\w+) = (\S*)(?: # (.+))?/`,
      raw`/^(\w+) = (\S+)(?: . (.+))?/`,
      raw`/^(\w+) = (\S+)(?: #.(.+))?/`,
      raw`/^(\w+) = (\S+)(?: # (.*))?/`,
    ],
  },
  "Large numbers, easy to read": {
    right: [raw`s/(\d)(?=(\d{3})+(?!\d))/$1,/g`, raw`s/(?<=\d)(?=(\d\d\d)+\b)/,/gm`],
    wrong: [raw`s/(?=(\d{3})+\b)/,/g`, raw`s/\B(?=(\d{3})+$)/,/g`, raw`s/(\d{3})/$1,/g`],
  },
  "Three wishes for a password": {
    right: [raw`/^(?!.*\s)(?=.*[A-Z])(?=.*\d).{8,}$/gm`, raw`/^(?=\D*\d)(?=[^A-Z]*[A-Z])\S{8,}$/`],
    wrong: [
      ...[raw`/^(?=.*\d)(?=.*[A-Z])\S{8,}/`, raw`/(?=.*\d)(?=.*[A-Z])\S{8,}$/`],
      ...[raw`/^(?=.*\d)(?=.*[A-Z]).{8,}$/`, raw`/^(?=.*\d)(?=.*[A-Z])[^ ]{8,}$/`],
      ...[raw`/^(?=.*\d)(?=.*[A-Z])\w{8,}$/`, raw`/^(?=.*\d.*[A-Z])\S{8,}$/`],
    ],
  },
  "Divided by three": {
    right: ["/^(?:1(?:01*0)*1|0)+$/gm"],
    wrong: ["/^(0|11)+$/", "/^(0|1(1*0)*1)+$/", "/^(0|1(01*0)?1)+$/", "/^(0|1(01*0)*1)*$/"],
  },
  "In perfect balance": {
    right: [raw`/^(?<pair>\((?&pair)*\))+$/gm`],
    wrong: [raw`/^[()]+$/`, raw`/^(\((?1)?\))+$/`, raw`/^(.(?1)*\))+$/`, raw`/^(\((?1)*.)+$/`],
  },
};
