/*
 * Puts a formatting toolbar on a text area. Each tool hands an edit function up to the editor,
 * which runs it on the selected text, types the result in its place and then selects the part that
 * the edit names. No text is kept here: the area's own input event tells of the change, as it does
 * for typing.
 */
import { Menu } from "@base-ui/react/menu";
import { Toolbar } from "@base-ui/react/toolbar";
import { type TextKey, t } from "@sievelab/translations";
import {
  Bold,
  Code,
  Heading,
  Italic,
  Link as LinkIcon,
  List,
  ListOrdered,
  TextQuote,
} from "lucide-react";
import { type ComponentProps, useRef } from "react";
import {
  type IconComponent,
  MenuItem,
  MenuPopup,
  TextArea,
  ToolbarIconButton,
} from "../../ui/index.ts";
import styles from "./markdown-editor.module.css";
import { type EditMarkdown, makeLink, markCode, markLines, wrap } from "./markdown-edits.ts";

/**
 * The label is the tooltip and the React key as well, so it has to differ within a group. The
 * first label of a group is the key of that group.
 */
interface MarkdownTool {
  icon: IconComponent;
  label: TextKey;
  edit: EditMarkdown;
}

/** A line stands between the groups. */
const toolGroups: MarkdownTool[][] = [
  [
    { icon: Bold, label: "Add bold text", edit: wrap("**") },
    { icon: Italic, label: "Add italic text", edit: wrap("_") },
  ],
  [
    { icon: TextQuote, label: "Insert quote", edit: markLines(() => "> ") },
    { icon: Code, label: "Insert code snippet", edit: markCode },
    { icon: LinkIcon, label: "Insert link", edit: makeLink },
  ],
  [
    { icon: List, label: "Add bulleted list", edit: markLines(() => "- ") },
    {
      icon: ListOrdered,
      label: "Add numbered list",
      edit: markLines((index) => `${index + 1}. `),
    },
  ],
];

interface MarkdownToolbarProps {
  disabled?: boolean;
  onEdit: (edit: EditMarkdown) => void;
}

function MarkdownToolbar({ disabled, onEdit }: MarkdownToolbarProps) {
  return (
    <Toolbar.Root aria-label={t("Formatting")} disabled={disabled} className={styles.toolbar}>
      <Menu.Root>
        <Menu.Trigger
          disabled={disabled}
          render={<ToolbarIconButton variant="ghost" icon={Heading} tooltip={t("Add header")} />}
        />
        <MenuPopup align="start">
          {["# ", "## ", "### "].map((mark, index) => (
            <MenuItem key={mark} onClick={() => onEdit(wrap(mark, ""))}>
              {`H${index + 1}`}
            </MenuItem>
          ))}
        </MenuPopup>
      </Menu.Root>
      {toolGroups.map((tools) => (
        <Toolbar.Group key={tools[0]?.label} className={styles.group}>
          {tools.map(({ icon, label, edit }) => (
            <ToolbarIconButton
              key={label}
              variant="ghost"
              icon={icon}
              tooltip={t(label)}
              disabled={disabled}
              onClick={() => onEdit(edit)}
            />
          ))}
        </Toolbar.Group>
      ))}
    </Toolbar.Root>
  );
}

/** A text in markdown with tools for whoever does not know its marks. */
export function MarkdownEditor(props: ComponentProps<typeof TextArea>) {
  const area = useRef<HTMLTextAreaElement>(null);

  /** Types the edit as the user would, so that it can be undone like any typing. */
  function applyEdit(edit: EditMarkdown): void {
    const input = area.current;
    if (!input) return;
    // Read before anything is typed, since typing moves the selection. The offsets of an edit
    // count from the old selectionStart: with "abc" selected from 4 to 7, `wrap("**")` types
    // "**abc**" at 4 and then selects 6 to 9.
    const { selectionStart, selectionEnd, value } = input;
    const { text, start, end } = edit(value.slice(selectionStart, selectionEnd));
    // The press on a tool can take the focus away, and `execCommand` types into whatever has it.
    input.focus();
    document.execCommand("insertText", false, text);
    input.setSelectionRange(selectionStart + start, selectionStart + end);
  }

  // Standing after the spread, the ref and the tools win over any in the props. `applyEdit` does
  // nothing without this ref.
  return (
    <TextArea
      {...props}
      ref={area}
      tools={<MarkdownToolbar disabled={props.disabled} onEdit={applyEdit} />}
    />
  );
}
