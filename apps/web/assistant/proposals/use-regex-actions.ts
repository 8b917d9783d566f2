/*
 * Builds the apply and undo actions for a proposed pattern and for its substitution or extraction
 * template. Applying first saves what the editor holds in the assistant's state, and undo writes
 * that saved value back and clears the record. Both compare the editor with the proposal or its
 * context, and pass the outcome to the confirmation together with the change to make. The pattern
 * and the template have separate records, but whether the pattern was applied decides what the
 * template's check expects to find.
 */
import type { RegexData } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import {
  type AppStore,
  getFlushedState,
  isSameRegex,
  type RootState,
  useActiveRegexEditor,
  useAppStore,
} from "../../store/index.ts";
import { confirmAssistantAction } from "../launching/confirm-assistant-action.tsx";
import type { RegexSuggestion } from "../state/assistant-records.ts";
import { selectAssistant } from "../state/assistant-selectors.ts";
import { regexAppliedChanged, regexReplacementAppliedChanged } from "../state/assistant-slice.ts";
import { trackSuggestion } from "./track-suggestion.ts";
import { useModeSwitch } from "./use-mode-switch.ts";

interface SuggestionActions {
  apply: () => void;
  undo: () => void;
}

function getRegexData({ regex, flags, flavor, delimiter }: RegexData): RegexData {
  return { regex, flags, flavor, delimiter };
}

/** Puts the proposed pattern into the editor, and what was there back. */
export function useRegexActions({ candidate, context }: RegexSuggestion): SuggestionActions {
  const store = useAppStore();
  const { update } = useActiveRegexEditor();
  const write = ({ before, next }: { before: RegexData | null; next: RegexData }) => {
    update(next);
    // A null `before` goes through as null and clears the record, so one function serves both
    // directions: apply passes the old pattern, undo passes null.
    store.dispatch(regexAppliedChanged(before && { before }));
    trackSuggestion(before ? "apply" : "undo", "regex");
  };
  return {
    apply() {
      const present = getRegexData(getFlushedState(store).regexEditor);
      // True when the pattern in the editor is no longer the one the question was asked about.
      confirmAssistantAction(!isSameRegex(present, context), {
        title: t("Overwrite regex?"),
        message: t(
          "The regex, flags, or flavor have changed. Overwrite them with this suggestion?",
        ),
        confirmText: t("Overwrite"),
        // The editor is read again here, since it may have changed after `present` was taken. The
        // arguments are evaluated before `write` updates the editor, so `before` holds the old
        // pattern and not the candidate.
        onConfirm: () =>
          write({
            before: getRegexData(getFlushedState(store).regexEditor),
            next: getRegexData(candidate),
          }),
      });
    },
    undo() {
      const state = getFlushedState(store);
      const applied = selectAssistant(state).regex.appliedRegex;
      if (!applied) return;
      // After applying, the editor should hold the candidate; any difference is a later edit that
      // undo would lose.
      confirmAssistantAction(!isSameRegex(state.regexEditor, candidate), {
        title: t("Undo regex change?"),
        message: t(
          "The regex has been modified since you applied this suggestion. Undo will overwrite those edits.",
        ),
        confirmText: t("Undo"),
        onConfirm: () => write({ before: null, next: applied.before }),
      });
    },
  };
}

type TemplateKind = "substitution" | "extraction";

const getTemplate = ({ regexEditor }: RootState, kind: TemplateKind) =>
  kind === "extraction" ? regexEditor.extractionString : regexEditor.substString;

/** Tells whether what the template was made for, or the text in its place, is another by now. */
function hasContextChanged(
  state: RootState,
  { candidate, context }: RegexSuggestion,
  kind: TemplateKind,
): boolean {
  // Once the proposed pattern is applied, finding it in the editor is no change. If the question
  // was about `a+` and the proposal is `a*`, the editor should hold `a*` after applying and `a+`
  // before.
  const basis = selectAssistant(state).regex.appliedRegex ? candidate : context;
  return !isSameRegex(state.regexEditor, basis) || getTemplate(state, kind) !== context[kind];
}

/**
 * These are functions so that `t` runs when a question is put, not once on import.
 */
const applyQuestions = {
  substitution: () => ({
    title: t("Apply substitution?"),
    message: t(
      "The regex or substitution has changed. Apply this substitution to the current regex?",
    ),
    confirmText: t("Apply"),
  }),
  extraction: () => ({
    title: t("Apply extraction?"),
    message: t(
      "The regex or extraction template has changed. Apply this template to the current regex?",
    ),
    confirmText: t("Apply"),
  }),
};

const undoQuestions = {
  substitution: () => ({
    title: t("Undo substitution change?"),
    message: t("The substitution has been modified. Undo will overwrite those edits."),
    confirmText: t("Undo"),
  }),
  extraction: () => ({
    title: t("Undo extraction change?"),
    message: t("The extraction template has been modified. Undo will overwrite those edits."),
    confirmText: t("Undo"),
  }),
};

/** Puts the proposed template into the editor, which then shows what it makes, and takes it out again. */
export function useTemplateActions(
  suggestion: RegexSuggestion,
  kind: TemplateKind,
): SuggestionActions {
  const store: AppStore = useAppStore();
  const { update } = useActiveRegexEditor();
  const switchMode = useModeSwitch();
  const template = suggestion.candidate[kind];
  return {
    apply() {
      confirmAssistantAction(hasContextChanged(getFlushedState(store), suggestion, kind), {
        ...applyQuestions[kind](),
        onConfirm() {
          const state = getFlushedState(store);
          // Taken before `update` and `switchMode`, which replace both values; undo needs the old
          // template and the old mode.
          const applied = { before: getTemplate(state, kind), mode: state.workspace.editorMode };
          update({ [kind]: template });
          store.dispatch(regexReplacementAppliedChanged(applied));
          switchMode(kind);
          trackSuggestion("apply", kind);
        },
      });
    },
    undo() {
      const state = getFlushedState(store);
      const applied = selectAssistant(state).regex.appliedReplacement;
      if (!applied) return;
      confirmAssistantAction(getTemplate(state, kind) !== template, {
        ...undoQuestions[kind](),
        onConfirm() {
          update({ [kind]: applied.before });
          store.dispatch(regexReplacementAppliedChanged(null));
          // Goes back to the earlier mode only if this template's mode is still open. Someone who
          // has moved to another mode meanwhile stays there.
          if (store.getState().workspace.editorMode === kind) switchMode(applied.mode);
          trackSuggestion("undo", kind);
        },
      });
    },
  };
}
