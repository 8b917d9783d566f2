/*
 * Offers two buttons for the selected text: one starts a new conversation with a ready question,
 * the other adds the selection to the present attachments. Both go through `withSelection`, which
 * closes the popover, reads the selection at the time of the click and turns it into an
 * attachment. A selection that is too long ends there with a warning.
 */
import { Toolbar } from "@base-ui/react/toolbar";
import type { EditorView } from "@codemirror/view";
import type { AssistantSelection } from "@sievelab/schemas";
import { ASSISTANT_LIMITS } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { Sparkles } from "lucide-react";
import type { AssistantLauncher } from "../../connections/index.ts";
import { getSelectionMatchStatus } from "../../editor/matches/index.ts";
import { createNumberFormatter, showToast } from "../../page/index.ts";
import { holdKeyboard } from "../../shortcuts/index.ts";
import { getFlushedState, useAppSelector, useAppStore } from "../../store/index.ts";
import { Button } from "../../ui/index.ts";
import {
  selectAssistantAttachments,
  selectAssistantMode,
  selectAssistantThinking,
} from "../state/assistant-selectors.ts";
import { assistantSelectionAdded } from "../state/assistant-slice.ts";
import { getAttachmentLimitMessage } from "../state/attachment-limits.ts";
import { createAssistantSelection } from "./create-selection.ts";
import { getSelectionPrompt } from "./selection-prompts.ts";

interface SelectionAssistantActionsProps {
  view: EditorView;
  launcher: AssistantLauncher;
  onDone: () => void;
}

/** What the assistant can do with a selected text. */
export function SelectionAssistantActions({
  view,
  launcher,
  onDone,
}: SelectionAssistantActionsProps) {
  const store = useAppStore();
  const mode = useAppSelector(selectAssistantMode);
  const isThinking = useAppSelector(selectAssistantThinking);
  // Worked out on each render, so the button's wording fits how the selection relates to the
  // matches.
  const { label, prompt } = getSelectionPrompt(mode, getSelectionMatchStatus(view));

  /** Hands over the selection, unless it is too long. */
  function withSelection(act: (selection: AssistantSelection) => void): void {
    // The button goes away, and nobody else is to get its focus.
    view.focus();
    onDone();
    // An empty selection ends silently; one of exactly the permitted length still passes. Only the
    // selection itself is measured here, as `getExcerptRange` adds surrounding text just as far as
    // there is room.
    const { from, to } = view.state.selection.main;
    if (from === to) return;
    if (to - from > ASSISTANT_LIMITS.attachmentCharacters) {
      const most = createNumberFormatter()(ASSISTANT_LIMITS.attachmentCharacters);
      showToast(t("Select up to {1} characters to attach.", most), { type: "warning" });
      return;
    }
    act(createAssistantSelection(view, getFlushedState(store)));
  }

  function attach(selection: AssistantSelection): void {
    const attached = selectAssistantAttachments(store.getState());
    // The limits are checked with the new selection included and before anything is dispatched, so
    // a refusal changes nothing and does not open the panel.
    const selections = [...attached.selections, selection];
    const limitMessage = getAttachmentLimitMessage({ ...attached, selections });
    if (limitMessage) {
      showToast(limitMessage, { type: "warning" });
      return;
    }
    holdKeyboard();
    store.dispatch(assistantSelectionAdded(selection));
    launcher.open("selection");
  }

  return (
    <Toolbar.Root aria-label={t("Selection actions")}>
      <Toolbar.Button
        render={<Button variant="ghost" icon={Sparkles} text={t(label)} />}
        onClick={() =>
          withSelection((selection) => {
            // This button stays enabled during a request, since it begins another conversation
            // instead of changing the one under way. `startConversation` checks the attachment
            // limits itself.
            const start = { prompt: t(prompt), selections: [selection] };
            launcher.startConversation(start, "selection");
          })
        }
      />
      <Toolbar.Button
        disabled={isThinking}
        render={<Button variant="ghost" text={t("Add context")} />}
        onClick={() => withSelection(attach)}
      />
    </Toolbar.Root>
  );
}
