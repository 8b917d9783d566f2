/*
 * Defines the opening tasks of the quiz as plain data: a text for the user, a model answer, and
 * tests that each carry their own hint. The kind of a test decides what expected holds: a boolean
 * for presence and validation, a number for count, a list of texts for matches, a single text for
 * replacement. The model answer has to pass all tests of its task, and its score also caps the
 * record that addQuiz compares users with. Making one shorter or longer can therefore change who
 * holds the best score.
 */
import type { QuizTaskDefinition } from "../quiz-task.ts";

/**
 * These six are tasks 1 to 6, and the medium ones follow from 7. A seventh entry here would move
 * every later task up by one, while stored answers keep their old numbers. Many inputs exist to
 * rule out one near miss. In the last task, groy stops gr.y, gry stops gr.?y, graey stops
 * gr[ae]+y, grby stops gr[a-e]y, and gr,y stops gr[a,e]y. Likewise the line breaks in the task on
 * gaps stop \s+, and singing stops [ding]{4}, which would find ingi. Before dropping a test, check
 * which wrong pattern it keeps out.
 */
export const easyTasks: readonly QuizTaskDefinition[] = [
  {
    title: "A first digit",
    difficulty: "easy",
    taskType: "MATCH",
    description:
      "Some notes mention a room number, others don't. Write a pattern that matches when a text has **at least one digit** anywhere in it, and that finds nothing otherwise.",
    modelAnswer: { regex: "\\d" },
    tests: [
      {
        kind: "presence",
        input: "Meet me in room 7",
        expected: true,
        message: "There is a digit at the end.",
      },
      {
        kind: "presence",
        input: "Meet me in room seven",
        expected: false,
        message:
          "A number that is written out has no digits. Mind that `*` and `?` are also content with none.",
      },
      {
        kind: "presence",
        input: "0",
        expected: true,
        message: "Zero is a digit too, and it may be all there is.",
      },
      { kind: "presence", input: "9", expected: true, message: "So is nine." },
      {
        kind: "presence",
        input: "Go to room B4a",
        expected: true,
        message: "A digit counts wherever it stands, also between letters.",
      },
      { kind: "presence", input: "", expected: false, message: "An empty text has no digit." },
    ],
    successMessage: "`\\d` stands for one digit. You will meet it again and again.",
  },
  {
    title: "How often does it ring?",
    difficulty: "easy",
    taskType: "MATCH",
    description:
      "Count the bell: find **every** `ding`, whether it is written in small or in capital letters.\n\nTwo flags help: one asks for all matches, the other ignores the case. Click the `/` behind the pattern to choose them.",
    modelAnswer: { regex: "ding", flags: "gi" },
    tests: [
      {
        kind: "count",
        input: "ding, ding, ding!",
        expected: 3,
        message:
          "The bell rings three times, and each ring is a match. Without the flag `g` the search ends at the first.",
      },
      {
        kind: "count",
        input: "Ding! DING! ding.",
        expected: 3,
        message: "Loud rings count as well. The flag `i` ignores the case.",
      },
      { kind: "count", input: "dong dang", expected: 0, message: "That was another bell." },
      {
        kind: "count",
        input: "singing, dining, digging",
        expected: 0,
        message: "No bell rings here: these words have only some letters of `ding`.",
      },
      {
        kind: "count",
        input: "dingding",
        expected: 2,
        message: "Two rings in a row are still two.",
      },
    ],
    successMessage:
      "Flags change how a whole pattern is read: `g` finds all matches, `i` ignores case.",
  },
  {
    title: "The cat alone",
    difficulty: "easy",
    taskType: "MATCH",
    description:
      "Find each `cat` that is a **word of its own**. The ones inside longer words stay where they are.",
    modelAnswer: { regex: "\\bcat\\b", flags: "g" },
    tests: [
      {
        kind: "matches",
        input: "One cat took a cab, another cat a hat and a cot.",
        expected: ["cat", "cat"],
        message:
          "Both cats are words of their own, without the spaces around them. The flag `g` finds them all.",
      },
      {
        kind: "matches",
        input: "A bobcat has a catalog of cats",
        expected: [],
        message: "Here `cat` is only a part of longer words: `\\b` on both sides keeps them out.",
      },
      {
        kind: "matches",
        input: "cat",
        expected: ["cat"],
        message: "A word can also be the whole text, with no space around it.",
      },
      {
        kind: "matches",
        input: '"cat", cat-like',
        expected: ["cat", "cat"],
        message: "Words also end at quotes and hyphens, not only at spaces.",
      },
    ],
    successMessage: "`\\b` matches no character: it stands where a word begins or ends.",
  },
  {
    title: "Just a year",
    difficulty: "easy",
    taskType: "MATCH",
    description:
      "A form asks for a year. Accept the input only if it is **exactly four digits**, with nothing before or after them.",
    modelAnswer: { regex: "^\\d{4}$" },
    tests: [
      { kind: "validation", input: "1984", expected: true, message: "This is a year." },
      {
        kind: "validation",
        input: "19845",
        expected: false,
        message:
          "Five digits are one too many. `^` and `$` hold the match at the start and at the end.",
      },
      {
        kind: "validation",
        input: "in 1984",
        expected: false,
        message: "There is something before the year. `^` holds a match at the start.",
      },
      {
        kind: "validation",
        input: "1984 or so",
        expected: false,
        message: "There is something after the year. `$` holds a match at the end.",
      },
      { kind: "validation", input: "198", expected: false, message: "One digit is missing." },
      {
        kind: "validation",
        input: "198x",
        expected: false,
        message: "There are four characters, but only three digits. `\\d` stands for a digit.",
      },
      {
        kind: "validation",
        input: "3050",
        expected: true,
        message: "All years are welcome, whatever their digits.",
      },
    ],
    successMessage:
      "`^` and `$` turn a search into a check of the whole input, and `{4}` counts for you.",
  },
  {
    title: "Mind the gaps",
    difficulty: "easy",
    taskType: "SUB",
    description:
      "Somebody typed with a heavy thumb. Replace every **run of spaces** with a single space.",
    modelAnswer: { regex: " +", flags: "g", substitution: " " },
    tests: [
      {
        kind: "replacement",
        input: "too    many   spaces",
        expected: "too many spaces",
        message:
          "Each gap becomes one space, however wide it was: `+` repeats what stands before it. The flag `g` replaces them all.",
      },
      {
        kind: "replacement",
        input: "just fine",
        expected: "just fine",
        message: "What is right already must stay as it is.",
      },
      {
        kind: "replacement",
        input: "a  b\n\nc  d",
        expected: "a b\n\nc d",
        message: "A line break is no space, though `\\s` finds it too: all lines must stay.",
      },
    ],
    successMessage: "`+` repeats what stands before it as often as it can, at least once.",
  },
  {
    title: "Grey or gray",
    difficulty: "easy",
    taskType: "MATCH",
    description:
      "British English writes `grey`, American English `gray`. Find both.\n\nAlternatives with `|` would be easy, so they are **not allowed** here: there is a shorter way.",
    modelAnswer: { regex: "gr[ae]y", flags: "g" },
    restriction: {
      subject: "expression",
      forbidden: /\|/,
      message: "This time it has to work without `|`. The two words differ in a single letter.",
    },
    tests: [
      {
        kind: "matches",
        input: "a grey cat and a gray mouse",
        expected: ["grey", "gray"],
        message: "Both spellings are wanted, with all four letters. The flag `g` finds them all.",
      },
      {
        kind: "matches",
        input: "groy, gry, graey, grby, gr,y",
        expected: [],
        message:
          "Exactly one letter stands in the middle, and only `a` or `e` will do. Between `[` and `]` they need nothing else, no comma and no hyphen.",
      },
      {
        kind: "matches",
        input: "pray, gbay",
        expected: [],
        message: "Only the third letter differs: `g`, `r` and `y` are always there.",
      },
    ],
    successMessage: "Square brackets match one character out of those that you list.",
  },
];
