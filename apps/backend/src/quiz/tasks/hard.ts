/*
 * Defines the last tasks of the quiz as data, built on match resets, optional groups, lookaheads,
 * repeated groups and recursion. Each model answer has to pass the tests of its own task, and its
 * score takes part in the record that addQuiz computes. In tests of captures, null marks a group
 * that took no part, and an empty list means that the pattern must not match at all. A restriction
 * names what it looks at, the flags in this case, and a pattern that must not occur there: with i,
 * [A-Z] would accept small letters and opensesame1 would pass.
 */
import type { QuizTaskDefinition } from "../quiz-task.ts";

/**
 * Two model answers deserve a trace. For commas in 1234567, the lookahead holds after 1, with six
 * digits left, and after 4, with three left. In 999 it holds only at the very start, where \B
 * refuses. For division by three, the pattern follows the remainder: outside the inner group it is
 * 0, the first 1 makes it 1, 01*0 goes to 2, stays there for each 1 and returns to 1, and a last 1
 * leads back to 0. So 10101 runs through 1, 2, 2, 1, 0 and is accepted, while 100 stops at 1 and
 * is refused.
 */
export const hardTasks: readonly QuizTaskDefinition[] = [
  {
    title: "What does it cost?",
    difficulty: "hard",
    taskType: "MATCH",
    description:
      "Find the amount of every price in dollars, such as `12.50` in `$12.50`, but **leave the `$` out** of the match. Other numbers are no prices.",
    modelAnswer: { regex: "\\$\\K\\d+(\\.\\d+)?", flags: "g" },
    tests: [
      {
        kind: "matches",
        input: "$5 for 3 apples, $12.50 for a pie",
        expected: ["5", "12.50"],
        message: "Only what stands behind a `$` is a price: with its cents, but without the sign.",
      },
      {
        kind: "matches",
        input: "It costs $5. Not bad!",
        expected: ["5"],
        message: "The dot at the end belongs to the sentence.",
      },
      {
        kind: "matches",
        input: "$100",
        expected: ["100"],
        message: "All digits belong to the price.",
      },
      {
        kind: "matches",
        input: "$5 12 times a year, or $5/kg",
        expected: ["5", "5"],
        message: "The price ends where the `5` does. A dot that means itself is written `\\.`",
      },
      {
        kind: "matches",
        input: "$5-10, $4.99, or more",
        expected: ["5", "4.99"],
        message: "No sign but the dot goes on with a price, and behind it stand only digits.",
      },
      {
        kind: "matches",
        input: "US$ or €7 in $HOME",
        expected: [],
        message: "There is no price in dollars here: it takes a `$` and then digits.",
      },
    ],
    successMessage:
      "`\\K` forgets what was matched so far. A lookbehind `(?<=…)` would have done as well.",
  },
  {
    title: "Read the settings",
    difficulty: "hard",
    taskType: "MATCH",
    description:
      "A settings file has lines such as `name = value`, some with a note behind a `#`:\n\n```\ncolor = blue # as the sky\n```\n\nCapture the **name**, the **value** and, if there is one, the **note**, each without the spaces around it. A value has no spaces inside.",
    modelAnswer: { regex: "^(\\w+) = (\\S+)(?: # (.+))?" },
    tests: [
      {
        kind: "captures",
        input: "color = blue # as the sky",
        expected: ["color", "blue", "as the sky"],
        message:
          "These are the three things to capture, without the spaces and the `#`. A group that only holds things together is written `(?:…)`.",
      },
      {
        kind: "captures",
        input: "size = 12",
        expected: ["size", "12", null],
        message:
          "Without a note the third group takes no part, but the line is a setting all the same.",
      },
      {
        kind: "captures",
        input: "channel = #chess",
        expected: ["channel", "#chess", null],
        message: "A `#` within the value begins no note: there is no space behind it.",
      },
      {
        kind: "captures",
        input: "# color = red",
        expected: [],
        message: "The whole line is a note, so there is nothing to set.",
      },
      {
        kind: "captures",
        input: "Have a look",
        expected: [],
        message: "Without a `=` nothing is set.",
      },
    ],
    successMessage:
      "`(?:…)` groups without capturing, and `?` makes what stands before it optional.",
  },
  {
    title: "Large numbers, easy to read",
    difficulty: "hard",
    taskType: "SUB",
    description:
      "Put a comma between **groups of three digits**, counted from the right: `1234567` becomes `1,234,567`.",
    modelAnswer: { regex: "\\B(?=(\\d{3})+\\b)", flags: "g", substitution: "," },
    tests: [
      {
        kind: "replacement",
        input: "1234567",
        expected: "1,234,567",
        message: "The groups are counted from the right, though a search goes from the left.",
      },
      {
        kind: "replacement",
        input: "100000",
        expected: "100,000",
        message: "A number never begins with a comma.",
      },
      {
        kind: "replacement",
        input: "999",
        expected: "999",
        message: "Three digits need no comma.",
      },
      {
        kind: "replacement",
        input: "4000 of 12345678 stars",
        expected: "4,000 of 12,345,678 stars",
        message: "Each number is counted for itself.",
      },
    ],
    successMessage:
      "A match can be empty: it is then a place, where a replacement puts something in.",
  },
  {
    title: "Three wishes for a password",
    difficulty: "hard",
    taskType: "MATCH",
    description:
      "Accept a password with **at least eight** characters, among them a **digit** and a **capital letter** from `A` to `Z`, in any order. White space is not allowed.",
    modelAnswer: { regex: "^(?=.*\\d)(?=.*[A-Z])\\S{8,}$" },
    restriction: {
      subject: "flags",
      forbidden: /i/,
      message: "With the flag `i` every letter would be a capital one.",
    },
    tests: [
      {
        kind: "validation",
        input: "Sesame-0",
        expected: true,
        message:
          "This one has all that it needs: eight characters are enough, and they need not be letters.",
      },
      {
        kind: "validation",
        input: "12Dwarves",
        expected: true,
        message: "The digit may also come before the capital letter.",
      },
      {
        kind: "validation",
        input: "7DWARVES",
        expected: true,
        message:
          "One digit is enough, also as the first character, and all letters may be capital.",
      },
      { kind: "validation", input: "Sesame1", expected: false, message: "It is too short by one." },
      {
        kind: "validation",
        input: "opensesame1",
        expected: false,
        message: "There is no capital letter.",
      },
      {
        kind: "validation",
        input: "baseball_[1]?",
        expected: false,
        message: "Signs such as `_` and `?` are no capital letters.",
      },
      { kind: "validation", input: "Open-Sesame", expected: false, message: "There is no digit." },
      {
        kind: "validation",
        input: "OpenSesame1 7Dwarves",
        expected: false,
        message: "Spaces are not allowed anywhere: hold the match at the start and at the end.",
      },
      {
        kind: "validation",
        input: "Open\tSesame1",
        expected: false,
        message: "A tab is white space, too. `\\S` allows neither.",
      },
    ],
    successMessage: "Several lookaheads at one place are an **and**: all of them must hold.",
  },
  {
    title: "Divided by three",
    difficulty: "hard",
    taskType: "MATCH",
    description:
      "Here is one for the train ride. Accept a **binary number** only if it can be divided by three: `0`, `11` (three), `110` (six), `1001` (nine) and so on. Zeros at the front do no harm.\n\nRemember the remainder: each new digit doubles it and adds itself.",
    modelAnswer: { regex: "^(0|1(01*0)*1)+$" },
    tests: [
      { kind: "validation", input: "110", expected: true, message: "This is six." },
      { kind: "validation", input: "0", expected: true, message: "Zero can be divided, too." },
      { kind: "validation", input: "1", expected: false, message: "One leaves a remainder." },
      { kind: "validation", input: "100", expected: false, message: "Four leaves one." },
      {
        kind: "validation",
        input: "10101",
        expected: true,
        message: "This is twenty-one. On the way the remainder goes from one to two and back.",
      },
      { kind: "validation", input: "1011", expected: false, message: "Eleven leaves two." },
      {
        kind: "validation",
        input: "100101",
        expected: false,
        message: "Thirty-seven leaves one, though it begins with nine.",
      },
      {
        kind: "validation",
        input: "1010011",
        expected: false,
        message: "Eighty-three leaves two.",
      },
      {
        kind: "validation",
        input: "101101100011101",
        expected: true,
        message: "This is 23,325. Long numbers are no harder than short ones.",
      },
      { kind: "validation", input: "", expected: false, message: "Nothing is no number." },
    ],
    successMessage:
      "A pattern can count remainders, since there are only three of them. Each one is a place in it.",
  },
  {
    title: "In perfect balance",
    difficulty: "hard",
    taskType: "MATCH",
    description:
      "Accept a text of parentheses only if each `(` has its `)`, **nested as deep as you like**: `(()())()` is fine, `())(` is not.\n\nPCRE2 lets a group call itself: `(?1)` stands for all of the first group.",
    modelAnswer: { regex: "^(\\((?1)*\\))+$" },
    tests: [
      { kind: "validation", input: "()", expected: true, message: "This is the smallest pair." },
      {
        kind: "validation",
        input: "(()())()",
        expected: true,
        message: "Pairs may stand inside one another and side by side.",
      },
      { kind: "validation", input: "((()", expected: false, message: "Two `(` are still open." },
      { kind: "validation", input: "()))", expected: false, message: "Two `)` close nothing." },
      {
        kind: "validation",
        input: ")(",
        expected: false,
        message: "There are as many of each, but in the wrong order.",
      },
      {
        kind: "validation",
        input: "(".repeat(12) + ")".repeat(12),
        expected: true,
        message: "Twelve levels are no reason to stop.",
      },
    ],
    successMessage:
      "Recursion lets a pattern do what regular expressions are said to be unable to do.",
  },
];
