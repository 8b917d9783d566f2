/*
 * Builds library entries for prose, configuration files, logs, tracebacks and passwords. The
 * flavor follows the tool that the description names where there is one: posix_ere for grep -E,
 * posix_bre for sed. Those descriptions repeat the pattern inside a shell command, so a change to
 * the regex has to be made there by hand too. The command for the access log leaves out the `.*$`
 * of the pattern, because grep prints the whole line anyway. Entries in substitution or extraction
 * mode also have their full result listed in first-entries.test.ts.
 */
import { createPatternEntry, type FirstEntry } from "./create-entry.ts";

/**
 * Keeps backslashes for the engine, in replacements as well as patterns: `\1 is \2` must arrive
 * with both of them. For the same reason a `\n` in such a template would stay two characters, so
 * the extraction of the traceback entry ends with a real line break inside the template; joining
 * its two lines would run all results together. In the ordinary templates of the descriptions
 * every backslash is doubled to come out once. The pattern for empty lines has no backslash and is
 * a plain string.
 */
const { raw } = String;

/**
 * Small parts carry the rules here. "this island" is no repetition, as `\b` forbids a start inside
 * "this". .NET's `$` stands before `\n` only, so `\r?` in the lookahead is what lets blanks before
 * a Windows line end be found, while the `\r` stays. In the log pattern single blanks part the
 * fields, so a size of 401 is never taken for the status. `A=b=c` splits into `A` and `b=c`, since
 * a name cannot hold the sign. The password lookaheads take no characters, so `.{12,}` counts from
 * the start: `Password1234` has 8 + 4 = 12 and just passes.
 */
export const linesAndWords: FirstEntry[] = [
  createPatternEntry({
    title: "Repeated words",
    description: `Finds the slip that nobody sees, also over the end of a line.

**Its limits:** Some repetitions are right: \`had had\`, \`that that\`. Look before you replace.`,
    flavor: "pcre",
    flags: "giu",
    regex: raw`\b(\w+)\s+\1\b`,
    text: "Paris in the\nthe spring is is lovely. This island is fine.",
    checks: [
      ["in the\nthe spring", "the\nthe"],
      ["The the", "The the", "Capitals do not matter"],
      ["über über", "über über", "All letters count"],
      ["this island", null, "Only whole words count"],
      ["he had had it", "had had", "This one is right, and found all the same"],
    ],
  }),
  createPatternEntry({
    title: "Blanks at the ends of lines",
    description: `Takes blanks and tabs away before the end of each line, and keeps the line ends as they are, Windows' \`\\r\\n\` included.

**Its limits:** The two blanks by which markdown breaks a line are gone as well.`,
    flavor: "dotnet",
    flags: "gm",
    editorMode: "substitution",
    regex: raw`[ \t]+(?=\r?$)`,
    substitution: "",
    text: "first line   \nsecond\t\t\n\n  third, with an indentation",
    checks: [
      ["a  \r\n", "  "],
      ["  a", null, "Indentation stays"],
    ],
  }),
  createPatternEntry({
    title: "Failed requests in an access log",
    description: `Lines of the common log format whose status begins with 4 or 5. Plain enough for \`grep -E\`:

    grep -E '^[^ ]+ [^ ]+ [^ ]+ \\[[^]]+] .[A-Z]+ [^ ]+ [^ ]+ [45][0-9]{2} ' access.log

**Its limits:** Logs with fields of their own before the request, and requests that are broken themselves.`,
    flavor: "posix_ere",
    flags: "gm",
    regex: raw`^[^ ]+ [^ ]+ [^ ]+ \[[^]]+] .[A-Z]+ [^ ]+ [^ ]+ [45][0-9]{2} .*$`,
    text: `10.0.0.1 - ada [10/Oct/2026:13:55:36 +0000] "GET /a HTTP/1.1" 200 401
10.0.0.2 - - [10/Oct/2026:13:55:37 +0000] "GET /500 HTTP/1.1" 404 12
10.0.0.3 - - [10/Oct/2026:13:55:38 +0000] "POST /b HTTP/1.1" 503 0`,
    checks: [
      [`a - - [now] "GET / HTTP/2" 404 1`, `a - - [now] "GET / HTTP/2" 404 1`],
      [`a - - [now] "GET /500 HTTP/2" 200 404`, null, "Only the status counts"],
    ],
  }),
  createPatternEntry({
    title: "Empty lines and comments of a configuration",
    description: `What is left of a file when \`grep -vE\` takes these lines away is what counts:

    grep -vE '^[[:space:]]*(#.*)?$' server.conf

**Its limits:** Comments behind a setting, and files whose comments begin with \`;\` or \`//\`.`,
    flavor: "posix_ere",
    flags: "gm",
    regex: "^[[:space:]]*(#.*)?$",
    text: "# where to listen\nport = 8080\n\n   # for tests\nhost = localhost # here",
    checks: [
      ["  # a remark", "  # a remark"],
      ["port = 1 # a remark", null, "A setting stays, whatever follows"],
    ],
  }),
  createPatternEntry({
    title: "Settings as name and value, for sed",
    description: `Name and value of \`name=value\` in groups 1 and 2, in the old syntax that \`sed\` reads without options:

    sed -n 's/^\\([A-Za-z_][A-Za-z0-9_]*\\)=\\(.*\\)$/\\1 is \\2/p' .env

**Its limits:** Quotes around the value, blanks around the sign, and values over several lines.`,
    flavor: "posix_bre",
    flags: "gm",
    editorMode: "substitution",
    regex: raw`^\([A-Za-z_][A-Za-z0-9_]*\)=\(.*\)$`,
    substitution: raw`\1 is \2`,
    text: "HOST=localhost\nPORT=8080\n# a remark\n2ND=no name",
    checks: [
      ["PORT=8080", "PORT=8080"],
      ["A=b=c", "A=b=c", "The first sign parts the two"],
      ["PORT = 8080", null, "Blanks around the sign are not covered"],
    ],
  }),
  createPatternEntry({
    title: "Fields of structured log lines",
    description: `Name and value of each \`name=value\`, the value in quotes or not. Runs in linear time, whatever the log holds.

**Its limits:** The escapes within quotes, which stay as they are, and names without a value.`,
    flavor: "golang",
    flags: "g",
    regex: raw`([A-Za-z_][\w.-]*)=("(?:[^"\\]|\\.)*"|[^\s"]*)`,
    text: String.raw`level=warn msg="disk \"data\" is nearly full" free=3.2GB host=gull-3 retry`,
    checks: [
      [raw`msg="a \"b\" c" x=1`, raw`msg="a \"b\" c"`],
      ["free= x", "free=", "A value may be empty"],
      ["retry", null, "A name alone is not covered"],
    ],
  }),
  createPatternEntry({
    title: "Files and lines of a Python traceback",
    description: `Where each call came from: \`file\`, \`line\` and \`function\`. The extraction turns a traceback into a list that editors can jump to.

**Its limits:** The message at the end, and the arrows of newer versions under a line.`,
    flavor: "python",
    flags: "gm",
    editorMode: "extraction",
    regex: raw`^[ \t]*File \"(?P<file>[^\"]+)\", line (?P<line>\d+)(?:, in (?P<function>\S+))?`,
    extraction: raw`\g<file>:\g<line>
`,
    text: `Traceback (most recent call last):
  File "/srv/app/main.py", line 12, in <module>
    run()
  File "/srv/app/jobs.py", line 48, in run
    raise ValueError("no jobs")
ValueError: no jobs`,
    checks: [
      [`  File "a.py", line 3, in f`, `  File "a.py", line 3, in f`],
      [`File "a.py", line 3`, `File "a.py", line 3`, "Errors in the syntax name no function"],
      ["File a.py, line 3", null],
    ],
  }),
  createPatternEntry({
    title: "Passwords by the rules of a form",
    description: `At least twelve characters, with a small letter, a capital and a digit. Each rule is a lookahead of its own: add or remove one without touching the others.

**Its limits:** Whether the password is any good: \`Password1234\` passes. A list of common passwords tells more than any pattern.`,
    flavor: "dotnet",
    flags: "",
    editorMode: "unit-tests",
    regex: raw`^(?=.*\p{Ll})(?=.*\p{Lu})(?=.*\d).{12,}$`,
    text: "Correct horse 4 battery",
    checks: [
      ["Correct horse 4 battery", "Correct horse 4 battery"],
      ["Short1", null, "Twelve characters are needed"],
      ["nothing but small 1", null, "So is a capital"],
      ["Password1234", "Password1234", "Rules do not make a password good"],
    ],
  }),
];
