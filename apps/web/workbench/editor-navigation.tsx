/*
 * Builds the side menu of an open workspace from three parts: the entries that manage it, the
 * flavour and modes of the editor, and the sections of toolSections. A text pipeline has neither
 * flavour nor modes to choose, so the middle part is left out for it. The tools are only listed
 * here; their hosts are drawn by the page layout.
 */
import { t } from "@sievelab/translations";
import { getFlavorIcon, RegexFlavorMenu } from "../editor/pattern/index.ts";
import { getFlavorInfo } from "../engines/index.ts";
import { NavigationPanel, ToolEntry, usePanelLayout } from "../frame/index.ts";
import { useAppSelector, useEditorRoute } from "../store/index.ts";
import { NavButton, Section, TranslatedText } from "../ui/index.ts";
import { EditorModeLinks, useEditorModeShortcuts } from "./editor-mode-links.tsx";
import { toolSections } from "./editor-tools.ts";
import { ManageWorkspaceEntries } from "./saving/manage-workspace-entries.tsx";
import { useSaveShortcuts } from "./saving/use-save-shortcuts.ts";

/** The menu of the open workspace. Its keys work also while the panel is closed. */
export function EditorNavigation() {
  // Both hooks are called here and not in the entries, so the keys do not depend on whether the
  // panel draws its contents.
  useSaveShortcuts();
  useEditorModeShortcuts();
  const { editorMode } = useEditorRoute();
  return (
    <NavigationPanel>
      <Section header={t("Manage Workspace")}>
        <ManageWorkspaceEntries />
      </Section>
      {editorMode !== "text-pipeline" && (
        <Section header={t("Editor")}>
          <FlavorEntry />
          <EditorModeLinks />
        </Section>
      )}
      {toolSections.map(({ title, tools, OwnEntry }) => (
        <Section key={title} header={t(title)}>
          {tools.map((tool) => (
            <ToolEntry key={tool.capability} tool={tool} />
          ))}
          {OwnEntry && <OwnEntry />}
        </Section>
      ))}
    </NavigationPanel>
  );
}

/** The entry of the navigation that names the pattern's flavour and changes it. */
function FlavorEntry() {
  const flavor = useAppSelector(({ regexEditor }) => regexEditor.flavor);
  // On a narrow window the panel may be a drawer, which should not stay in the way once a flavour
  // is picked.
  const { left } = usePanelLayout();
  const Icon = getFlavorIcon(flavor);
  return (
    <RegexFlavorMenu
      side="right"
      onValueChange={left.closeDrawer}
      trigger={
        <NavButton submenu icon={<Icon />}>
          <TranslatedText text="Flavor: {1}" ph1={<strong>{getFlavorInfo(flavor).label}</strong>} />
        </NavButton>
      }
    />
  );
}
