/** What is typed into each field: the common, the broken, and what takes an engine long. */
export const inputs: Readonly<Record<string, readonly string[]>> = {
  "Regular expression": [
    "(\\d{4})-(\\d\\d)-(\\d\\d)",
    "(?<user>\\w+)@(?<host>[\\w.]+)",
    "^(?<date>\\d{4}-\\d{2}-\\d{2})\\s+(?<level>INFO|WARN|ERROR)\\s+(?<msg>.*)$",
    "^\\s*#.*$",
    "[^\\s,;]+",
    "(?i)error|warn(ing)?",
    "\\b\\w{3}\\b",
    "(?<=\\$)\\d+(\\.\\d\\d)?",
    "\\p{Lu}\\p{Ll}+",
    "(\\w)\\1",
    "é|😀",
    "(a+)+b",
    "(",
    "[a-",
    "a{2,1}",
    "x*",
    "^$",
    "",
  ],
  "Test String": [
    "2026-12-31 to 2027-01-01, then 1999-09-09\n",
    "ada@lovelace.example; grace@hopper.example ",
    "error: disk $12.50, warning: none\n",
    "The cat sat on the mat. ",
    "aaaaaaaaaaaaaaaaaaaaaaaaaaaa",
    "  # a comment\n\n",
    "naïve café 😀 مرحبا",
    "<b>x</b>&amp;\t\t1,2;3",
  ],
  // biome-ignore lint/suspicious/noTemplateCurlyInString: a replacement names a group so.
  Replacement: ["$2/$1", "$0$0", "\\1", "${user}", "", "$", "[$&]", "\\U$1"],
};

/**
 * `pressKey` draws evenly from these 29 entries, so the repeated Control+z comes up twice as often
 * as any other. Adding, removing or moving an entry changes which keys an old seed gives.
 */
export const keys = [
  ...["Home", "End", "PageDown", "ArrowLeft", "ArrowRight", "ArrowUp", "ArrowDown"],
  ...["Backspace", "Delete", "Enter", "Escape", "Tab", "Shift+Tab", "F1"],
  ...["Control+a", "Control+c", "Control+v", "Control+x", "Control+f", "Control+s"],
  ...["Control+z", "Control+z", "Control+Shift+z", "Control+Backspace"],
  ...["Shift+End", "Shift+Home", "Control+ArrowLeft", "Alt+ArrowLeft", "Alt+ArrowRight"],
];

/**
 * Each has to be the exact name of a link in the editor. In a step, a name without a link runs
 * into the timeout, which `takeStep` notes as "(could not)" and not as a fault.
 */
export const modes = ["Match", "Substitution", "Extraction", "Unit Tests", "Text Pipeline"];

/**
 * A size stays until another is drawn, and the same one may be drawn again.
 */
export const windowSizes = [
  { width: 1280, height: 800 },
  { width: 1000, height: 700 },
  { width: 1920, height: 1080 },
  { width: 700, height: 600 },
];
