/*
 * Plays choices and keystrokes through the suggestion extensions on a bare editor state, then
 * compares the text, the cursor and the active slot. The helper replaces its state on each
 * dispatch, and each step reads the state left by the one before. A table covers single results,
 * and the tests after it cover undo, coming back to a group and the end of a session.
 */
import { history, undo } from "@codemirror/commands";
import { EditorState, type Transaction } from "@codemirror/state";
import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { regexParseField, regexParserConfig } from "../../pattern/index.ts";
import { applySlotAction } from "../completion/apply-suggestion.ts";
import { startSuggestions } from "../completion/start-suggestions.ts";
import { suggestionExtensions } from "../completion/suggestion-extensions.ts";
import { suggestionListField } from "../completion/suggestion-list-state.ts";
import { typeOverWrittenEnd } from "../completion/written-forms.ts";
import type { SuggestionTrigger } from "../planning/suggestion-request.ts";
import { joinLabel } from "../templates/insertion-plan.ts";
import { slotSessionField } from "./slot-session-field.ts";

/** An editor without a view; "¦" in the pattern is the cursor. */
function openEditor(marked: string, flavor: RegexFlavor = "pcre2") {
  const options = { flavor, flags: "" };
  // Removing the one marker makes its index the cursor offset: "a{¦" becomes "a{" with the cursor
  // at 2.
  let state = EditorState.create({
    doc: marked.replace("¦", ""),
    selection: { anchor: marked.indexOf("¦") },
    extensions: [
      regexParserConfig({ parser: parseRegex, options, colorizeSyntax: true }),
      regexParseField,
      suggestionExtensions,
      history(),
    ],
  });
  // The getter matters because the commands are given this object and read its state again after
  // dispatching; a plain property would hold on to the first state.
  const editor = {
    get state() {
      return state;
    },
    dispatch(transaction: Transaction) {
      state = transaction.state;
    },
  };
  const getSession = () => state.field(slotSessionField);

  return {
    choose(label: string, trigger?: SuggestionTrigger) {
      startSuggestions(editor, trigger);
      const options = state.field(suggestionListField)?.options ?? [];
      const chosen = options.find((option) => joinLabel(option.label) === label);
      // Comparing whole lists of labels makes a failure show what was offered, and it stops the
      // test before a missing option is skipped silently by the optional call below.
      expect(options.map((option) => joinLabel(option.label))).toContain(label);
      chosen?.apply(editor);
    },
    type(text: string) {
      // Each character is offered to the slot first, then to closing text that is already written,
      // and is inserted only when neither takes it. This order lets ">" in "(?<n¦>)" step over the
      // written sign instead of doubling it. The selection is read anew each time because the
      // character before has moved it.
      for (const character of text) {
        const { from, to } = state.selection.main;
        if (applySlotAction(editor, { type: "input", from, to, text: character })) continue;
        if (typeOverWrittenEnd(editor, character)) continue;
        const changes = { from, to, insert: character };
        const selection = { anchor: from + 1 };
        editor.dispatch(state.update({ changes, selection, userEvent: "input.type" }));
      }
    },
    next: () => applySlotAction(editor, { type: "next" }),
    undo: () => undo(editor),
    moveTo: (anchor: number) => editor.dispatch(state.update({ selection: { anchor } })),
    // No selection is given, so the cursor is carried along by the change, as with an edit made
    // from elsewhere.
    insert: (from: number, text: string) =>
      editor.dispatch(state.update({ changes: { from, insert: text } })),
    read() {
      const { head } = state.selection.main;
      const session = getSession();
      const text = state.doc.toString();
      // The slot is undefined when no session runs or the session has no slot at its active index.
      return {
        text: `${text.slice(0, head)}¦${text.slice(head)}`,
        slot: session?.slots[session.activeIndex]?.slot.name,
      };
    },
  };
}

/** `accept` takes what is offered while one types. */
type Step = { choose: string } | { accept: string } | { type: string } | "next";

// A row without a slot expects that none is active at the end, because the slot read from the
// editor is then compared with undefined.
test.each<{ from: string; steps: Step[]; to: string; slot?: string; flavor?: RegexFlavor }>([
  // Closing text is written once.
  { from: "(?<¦", steps: [{ choose: "(?<[name]>)" }], to: "(?<¦>)", slot: "name" },
  { from: "(?<¦", steps: [{ choose: "(?<[name]>)" }, { type: "n>" }], to: "(?<n>¦)" },
  { from: "(?<¦", steps: [{ choose: "(?<[name]>)" }, { type: "n" }, "next"], to: "(?<n>¦)" },
  { from: "(?<¦)", steps: [{ choose: "(?<[name]>)" }], to: "(?<¦>)", slot: "name" },
  { from: "(?<¦>a)", steps: [{ choose: "(?<[name]>)" }], to: "(?<¦>a)", slot: "name" },
  { from: "((?<¦)", steps: [{ choose: "(?<[name]>)" }], to: "((?<¦>))", slot: "name" },
  { from: "[[:¦]", steps: [{ choose: "[:[class]:]" }], to: "[[:¦:]]", slot: "class" },
  { from: "(?<na¦", steps: [{ choose: "(?<[name]>)" }], to: "(?<na¦>)", slot: "name" },
  { from: "(?=a¦", steps: [{ choose: ")" }], to: "(?=a)¦" },
  { from: "(¦a", steps: [{ choose: "(?:)" }], to: "(?:¦)a" },
  {
    from: "(?<¦",
    steps: [{ choose: "(?<[name]>)" }, { type: "n>\\)(b))c" }],
    to: "(?<n>\\)(b))c¦",
  },
  {
    from: "(?¦",
    steps: [{ choose: "(?:)" }, { type: "a" }, { choose: "(?=)" }, { type: "b))" }],
    to: "(?:a(?=b))¦",
  },
  { from: "(cat|dog¦)", steps: [{ type: "(?" }, { accept: "(?:)" }], to: "(cat|dog(?:¦))" },
  {
    from: "(cat|dog(?<¦)",
    steps: [{ choose: "(?<[name]>)" }],
    to: "(cat|dog(?<¦>))",
    slot: "name",
  },
  { from: "a{3¦", steps: [{ choose: "{[minimum]}" }, { type: ",5}" }], to: "a{3,5}¦" },
  { from: "x¦3", steps: [{ type: "{" }, { accept: "{[minimum]}" }, { type: "2}" }], to: "x{2}¦3" },
  // A sign of two characters ends the slot too.
  {
    from: "\\Q¦",
    steps: [{ choose: "\\Q[literal]\\E" }, { type: "a\\E" }],
    to: "\\Qa\\E¦",
  },
  {
    from: "a\\{¦",
    flavor: "posix_bre",
    steps: [{ choose: "\\{[minimum]\\}" }, { type: "2,5\\}" }],
    to: "a\\{2,5\\}¦",
  },
  // Optional parts are written when they are asked for.
  {
    from: "a{¦",
    steps: [{ choose: "{[minimum]}" }, { type: "2," }],
    to: "a{2,¦}",
    slot: "maximum",
  },
  { from: "a{¦", steps: [{ choose: "{[minimum]}" }, { type: "2,5}" }], to: "a{2,5}¦" },
  { from: "a{2¦,5}", steps: [{ choose: "," }], to: "a{2,¦5}", slot: "maximum" },
  { from: "a{2¦,5}", steps: [{ choose: "}" }], to: "a{2}¦" },
  {
    from: "(?¦",
    steps: [{ choose: "(?[modifiers])" }, { choose: "i" }, { choose: "m" }],
    to: "(?im¦)",
    slot: "modifiers",
  },
  {
    from: "(?¦",
    steps: [{ choose: "(?[modifiers])" }, { type: "i-" }, { choose: "s" }, { choose: ")" }],
    to: "(?i-s)¦",
  },
  // Repeated slots.
  {
    from: "(a)(b)(?R(¦",
    steps: [{ choose: "(?R([returnedReferences]))" }, { type: "1,2)" }],
    to: "(a)(b)(?R(1,2))¦",
  },
  {
    from: "(a)(b)(?R(¦",
    steps: [{ choose: "(?R([returnedReferences]))" }, { type: "1,)" }],
    to: "(a)(b)(?R(1))¦",
  },
  // Chosen values.
  {
    from: "(?<x>a)\\k¦",
    steps: [{ choose: "\\k<[reference]>" }, { choose: "Group x (1)" }],
    to: "(?<x>a)\\k<x>¦",
  },
  {
    from: "\\p{¦}",
    steps: [{ choose: "\\p{[property]}" }, { choose: "^" }, { choose: "^Script=" }],
    to: "\\p{^Script=¦}",
    slot: "property",
  },
  { from: "[[:al¦pha:]]", steps: [{ choose: "digit" }], to: "[[:digit:]¦]" },
])("$from, $steps → $to", ({ from, steps, to, slot, flavor }) => {
  const editor = openEditor(from, flavor);
  for (const step of steps) {
    // The string has to be ruled out first, since the "in" checks below throw on anything but an
    // object.
    if (step === "next") editor.next();
    else if ("choose" in step) editor.choose(step.choose);
    else if ("accept" in step) editor.choose(step.accept, "implicit");
    else editor.type(step.type);
  }
  expect(editor.read()).toEqual({ text: to, slot });
});

test("undo takes back one choice or key at a time", () => {
  const editor = openEditor("a{¦");
  editor.choose("{[minimum]}");
  editor.type("2,5}");
  // Four undo steps give five texts: "5", ",", "2" and the choice itself are taken back one by
  // one. The "}" only moves over written text, so "a{2,5¦}" does not appear in the list. The loop
  // ends when undo returns false.
  const texts = [editor.read().text];
  while (editor.undo()) texts.push(editor.read().text);
  expect(texts).toEqual(["a{2,5}¦", "a{2,¦}", "a{2¦}", "a{¦}", "a{¦"]);
  expect(editor.read().slot).toBeUndefined();
});

test("a closing bracket is written where the user comes back to a group", () => {
  const editor = openEditor("(?¦");
  editor.choose("(?:)");
  editor.type("a(b");
  editor.moveTo(0);
  // Offset 6 lies behind "(?:a(b", just before the ")" that came with the choice. The typed ")"
  // must be added there for the inner group; stepping over the written one would leave "(?:a(b)"
  // with the outer group open.
  editor.moveTo(6);
  editor.type(")");
  expect(editor.read().text).toBe("(?:a(b)¦)");
});

test("writing or going elsewhere ends the filling in", () => {
  const editor = openEditor("b(?<¦");
  editor.choose("(?<[name]>)");
  editor.moveTo(0);
  expect(editor.read().slot).toBeUndefined();
  // Offset 4 is behind "b(?<", where ">)" is written already. Choosing again starts a new session
  // and reuses that ending, which is why the last text has only one ">)".
  editor.moveTo(4);
  editor.choose("(?<[name]>)");
  expect(editor.read().slot).toBe("name");
  // The change lies outside the slot, so it ends the session but keeps the text, and the cursor
  // moves from 4 to 5.
  editor.insert(0, "c");
  expect(editor.read()).toEqual({ text: "cb(?<¦>)", slot: undefined });
});
