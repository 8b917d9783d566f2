import { t } from "@sievelab/translations";
import { NavigationPanel, ToolEntry } from "../frame/index.ts";
import { useEditorRoute } from "../store/index.ts";
import { Section } from "../ui/index.ts";
import { EditorModeLinks, useEditorModeShortcuts } from "./editor-mode-links.tsx";
import { toolSections } from "./editor-tools.ts";
import { FlavorEntry } from "./flavor-entry.tsx";
import { ManageWorkspaceEntries } from "./saving/manage-workspace-entries.tsx";
import { useSaveShortcuts } from "./saving/use-save-shortcuts.ts";

/** The menu of the open workspace. Its keys work also while the panel is closed. */
export function EditorNavigation() {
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
