/*
 * Defines the middle tasks of the quiz as data, about capturing, repeating groups, swapping parts,
 * negated classes, backreferences and lookaheads. Each model answer has to pass the tests beside
 * it, and its score is weighed against those of the users in addQuiz. Most tests accept one
 * outcome, but replacement-options lists several, and any one of them will do: this is how both
 * signs for hidden digits are allowed. Replacement tasks need a substitution in the model answer,
 * while the other ones go without.
 */
import type { QuizTaskDefinition } from "../quiz-task.ts";

/**
 * Some boundaries are easy to break. In the task on doubled words, the first \b keeps this is from
 * matching through its inner is, and the last one keeps the theatre from matching. Swapping names
 * works line by line without m, because the dot stops at a line break. For the card number, a
 * digit is replaced only if four more follow directly: of 11 digits the first 7 qualify, and 4567
 * stays. In the colour task, #ff88 fails since one round of three leaves an 8 over and a second
 * round needs three digits.
 */
export const mediumTasks: readonly QuizTaskDefinition[] = [
  {
    title: "What time is it?",
    difficulty: "medium",
    taskType: "MATCH",
    description:
      "Find the time of day in a sentence, such as `9:45`, and **capture** the hour in the first group and the minutes in the second.",
    modelAnswer: { regex: "(\\d+):(\\d+)" },
    tests: [
      {
        kind: "captures",
        input: "The train leaves at 9:45.",
        expected: ["9", "45"],
        message:
          "The first pair of parentheses holds the hour, which can have one digit or two, and the second pair the minutes.",
      },
      {
        kind: "captures",
        input: "Platform 4, at 17:05",
        expected: ["17", "05"],
        message: "The platform is no time, and this hour has two digits.",
      },
      {
        kind: "captures",
        input: "Note:3 trains leave from track 4:north",
        expected: [],
        message: "A colon alone makes no time of day: it needs digits on both sides.",
      },
      {
        kind: "captures",
        input: "A ticket costs 12.50",
        expected: [],
        message: "Between the hour and the minutes stands a colon, and nothing else will do.",
      },
    ],
    successMessage:
      "Parentheses remember what they matched. The groups are counted by their opening parentheses.",
  },
  {
    title: "A colour for the web",
    difficulty: "medium",
    taskType: "MATCH",
    description:
      "Accept the colours that style sheets know: `#` and then **three or six** hexadecimal digits, in small or capital letters. Nothing else may stand in the input.",
    modelAnswer: { regex: "^#([\\da-f]{3}){1,2}$", flags: "i" },
    tests: [
      { kind: "validation", input: "#c0ffee", expected: true, message: "Six digits are fine." },
      {
        kind: "validation",
        input: "#F80",
        expected: true,
        message: "Three are fine as well, and capital letters too.",
      },
      {
        kind: "validation",
        input: "#ff88",
        expected: false,
        message: "Three or six, but not four: the second three come together or not at all.",
      },
      {
        kind: "validation",
        input: "#12345",
        expected: false,
        message: "Three or six, but not five.",
      },
      {
        kind: "validation",
        input: "#123456789",
        expected: false,
        message: "Three or six, but not nine.",
      },
      {
        kind: "validation",
        input: "#ggg",
        expected: false,
        message: "Hexadecimal digits end with `f`.",
      },
      {
        kind: "validation",
        input: "#GHZ",
        expected: false,
        message: "The capital ones end with `F`. A range like `A-f` holds more than one thinks.",
      },
      { kind: "validation", input: "#", expected: false, message: "Here are no digits at all." },
      {
        kind: "validation",
        input: "#f_8",
        expected: false,
        message: "An underscore is no digit. A range like `0-f` holds more than one thinks.",
      },
      {
        kind: "validation",
        input: "color: #fff",
        expected: false,
        message: "There is something before the colour.",
      },
      {
        kind: "validation",
        input: "ff8800",
        expected: false,
        message: "The `#` is part of the colour.",
      },
      {
        kind: "validation",
        input: "0ff8800",
        expected: false,
        message: "Nothing else can stand in the place of the `#`.",
      },
    ],
    successMessage: "A group can be repeated like a single character: `(…){1,2}`.",
  },
  {
    title: "First things first",
    difficulty: "medium",
    taskType: "SUB",
    description:
      "A list has names as `Last, First`. Turn **every line** round, so that it reads `First Last`.",
    modelAnswer: { regex: "(.+), (.+)", flags: "g", substitution: "$2 $1" },
    tests: [
      {
        kind: "replacement",
        input: "Lovelace, Ada",
        expected: "Ada Lovelace",
        message: "The names change places, and the comma goes.",
      },
      {
        kind: "replacement",
        input: "Lovelace, Ada\nHopper, Grace",
        expected: "Ada Lovelace\nGrace Hopper",
        message:
          "Each line has a name of its own. The flag `g` goes on to the next one, and with `m` there is a `^` and a `$` at every line.",
      },
      {
        kind: "replacement",
        input: "de la Cruz, Juana Inés",
        expected: "Juana Inés de la Cruz",
        message: "Names can have several words, and letters with accents.",
      },
      {
        kind: "replacement",
        input: "Madonna",
        expected: "Madonna",
        message: "A name without a comma stays as it is.",
      },
      {
        kind: "replacement",
        input: "10,000 Maniacs",
        expected: "10,000 Maniacs",
        message: "This comma has no space behind it: it belongs to the name.",
      },
    ],
    successMessage: "`$1` and `$2` bring back what the groups of the pattern have matched.",
  },
  {
    title: "In other words",
    difficulty: "medium",
    taskType: "MATCH",
    description:
      'Find everything that is said in `"double quotes"`, **with** its quotes. Quotes always come in pairs.',
    modelAnswer: { regex: '"[^"]*"', flags: "g" },
    tests: [
      {
        kind: "matches",
        input: 'He said "yes" and she said "no".',
        expected: ['"yes"', '"no"'],
        message:
          "These are two quotations, and the flag `g` finds both. A greedy `.*` runs on to the very last quote.",
      },
      {
        kind: "matches",
        input: '"A line\nand another"',
        expected: ['"A line\nand another"'],
        message: "A quotation may go on in the next line, where the dot does not follow.",
      },
      {
        kind: "matches",
        input: '"Well, at 7!"',
        expected: ['"Well, at 7!"'],
        message: "Anything can be said, not only letters.",
      },
      {
        kind: "matches",
        input: 'say ""',
        expected: ['""'],
        message: "One can also say nothing at all.",
      },
      { kind: "matches", input: "It's Ann's", expected: [], message: "An apostrophe is no quote." },
    ],
    successMessage: "Saying what may **not** come, as `[^…]` does, is often better than a dot.",
  },
  {
    title: "Twice is too much",
    difficulty: "medium",
    taskType: "MATCH",
    description:
      "It happens to the the best of us. Match when a text has **the same word twice in a row**, with one space between. Capital letters make no difference.",
    modelAnswer: { regex: "\\b(\\w+) \\1\\b", flags: "i" },
    tests: [
      {
        kind: "presence",
        input: "Paris in the the spring",
        expected: true,
        message: "There is a `the` too many.",
      },
      {
        kind: "presence",
        input: "Paris in the spring",
        expected: false,
        message: "Nothing is repeated here.",
      },
      {
        kind: "presence",
        input: "this is fine",
        expected: false,
        message: "`this` ends with `is`, but the word is another one.",
      },
      {
        kind: "presence",
        input: "the theatre",
        expected: false,
        message: "`theatre` only begins like the word before it.",
      },
      {
        kind: "presence",
        input: "The the end",
        expected: true,
        message: "The first one has a capital letter, and is the same word all the same.",
      },
      {
        kind: "presence",
        input: "Come with us us",
        expected: true,
        message: "Every word can be doubled, not only `the`, and also at the very end.",
      },
      {
        kind: "presence",
        input: "bye-bye, bonbon",
        expected: false,
        message: "There must be one space between the two, and nothing else.",
      },
      {
        kind: "presence",
        input: "again and again and again",
        expected: false,
        message: "No word comes twice in a row: the two take turns.",
      },
    ],
    successMessage: "`\\1` matches once more what the first group has matched before.",
  },
  {
    title: "The last four",
    difficulty: "medium",
    taskType: "SUB",
    description:
      "Hide a card number: replace each digit with `*` or with `•`, but leave **the last four** digits readable.",
    modelAnswer: { regex: "\\d(?=\\d{4})", flags: "g", substitution: "*" },
    tests: [
      {
        kind: "replacement-options",
        input: "4929123456781234",
        expected: ["************1234", "••••••••••••1234"],
        message: "Twelve digits are hidden, one sign for each.",
      },
      {
        kind: "replacement-options",
        input: "1234",
        expected: ["1234"],
        message: "Four digits are the last four already.",
      },
      {
        kind: "replacement-options",
        input: "49291234567",
        expected: ["*******4567", "•••••••4567"],
        message: "Not every number has sixteen digits.",
      },
      {
        kind: "replacement-options",
        input: "ID4929123456781234EUR",
        expected: ["ID************1234EUR", "ID••••••••••••1234EUR"],
        message: "Letters are no digits: they stay, and are not among the last four.",
      },
    ],
    successMessage: "A lookahead `(?=…)` looks at what comes next without taking it.",
  },
];
