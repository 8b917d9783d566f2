/*
 * Shows the pipeline as a strip of tabs and turns what is done to a tab into store actions.
 * Layers, results and validation come from the store and are combined into one item per layer,
 * behind a fixed item for the input. The store marks a selected input with null while the strip
 * needs a key, so the key is translated on the way in and back on the way out. The content of the
 * selected tab is passed in by the parent.
 */
import { t } from "@sievelab/translations";
import { LogIn } from "lucide-react";
import { type ReactNode, useMemo } from "react";
import { EditorTabStrip, type TabStripItem } from "../../frame/index.ts";
import { holdKeyboard } from "../../shortcuts/index.ts";
import { useAppDispatch, useAppSelector } from "../../store/index.ts";
import {
  getLayerDisplayStatus,
  getLayerOperationLabel,
  layerDisabledChanged,
  layerRemoved,
  layerRenamed,
  layerSelected,
  layersReordered,
} from "../../store/pipeline/index.ts";
import { AddLayerMenu } from "./add-layer-menu.tsx";
import { INPUT_TAB_KEY, LayerTabMenuItems } from "./layer-tab-menu-items.tsx";
import styles from "./pipeline-layer-tabs.module.css";

interface PipelineLayerTabsProps {
  /** What the selected tab shows. */
  children: ReactNode;
  /** Stands at the far end of the strip. */
  actions: ReactNode;
  /** Opens the file picker of the input. Must be stable. */
  onLoadFiles: () => void;
}

/** The pipeline from left to right: its input, then its layers. */
export function PipelineLayerTabs({ children, actions, onLoadFiles }: PipelineLayerTabsProps) {
  const dispatch = useAppDispatch();
  // The parts are selected one by one, since a selector that built an object of all four would
  // return a new one each time and cause needless renders.
  const layers = useAppSelector(({ textPipeline }) => textPipeline.layers);
  const results = useAppSelector(({ textPipeline }) => textPipeline.results);
  const validation = useAppSelector(({ textPipeline }) => textPipeline.validation);
  const selectedLayerKey = useAppSelector(({ textPipeline }) => textPipeline.selectedLayerKey);

  // The items contain elements and callbacks that are new on each build, so they are kept until a
  // dependency changes. A file callback that changed with each render would undo this.
  const items = useMemo((): TabStripItem[] => {
    // The input is no layer: it stays in its place, cannot be renamed and gets no handler for
    // disabling.
    const input: TabStripItem = {
      key: INPUT_TAB_KEY,
      name: t("Input"),
      customName: null,
      status: "idle",
      icon: LogIn,
      isPinned: true,
      canRename: false,
      menuItems: <LayerTabMenuItems layer={null} />,
      onLoadFiles,
    };
    return [
      input,
      ...layers.map((layer): TabStripItem => {
        const { key, name, operation } = layer;
        // The shown name falls back to the operation's label, while the custom name stays null so
        // that the two cases can be told apart. The assertion relies on the store holding a result
        // for each layer it lists. Deleting asks first only if a written pattern would be lost;
        // text layers and empty regex layers go at once.
        return {
          key,
          name: name ?? getLayerOperationLabel(operation),
          customName: name,
          status: getLayerDisplayStatus(layer, results[key]!, validation[key]),
          requiresDeleteConfirmation: layer.type === "regex" && layer.regex !== "",
          menuItems: <LayerTabMenuItems layer={layer} />,
          onDisabledChange: (disabled) =>
            dispatch(layerDisabledChanged({ layerKey: key, disabled })),
        };
      }),
    ];
  }, [layers, results, validation, onLoadFiles, dispatch]);

  // On selection, the input's key finds no layer, and undefined is not "text", so the input claims
  // the keyboard just as a regex layer does.
  return (
    <EditorTabStrip
      canEdit
      variant="steps"
      label={t("Layers")}
      items={items}
      selectedKey={selectedLayerKey ?? INPUT_TAB_KEY}
      onSelect={(key) => {
        // What the tab shows gets the keys; a text layer has no editor for them.
        if (layers.find((layer) => layer.key === key)?.type !== "text") holdKeyboard();
        // Undoes the mapping of the selected key above. Storing the tab key itself would leave a
        // selection that names no layer.
        dispatch(layerSelected(key === INPUT_TAB_KEY ? null : key));
      }}
      onReorder={(keys) => dispatch(layersReordered(keys))}
      onRenameTab={(layerKey, name) => dispatch(layerRenamed({ layerKey, name }))}
      deletion={{
        confirmText: t("Delete layer"),
        description: t("Are you sure you want to delete this layer?"),
        onDelete: (key) => dispatch(layerRemoved(key)),
      }}
      actions={<AddLayerMenu />}
      endActions={actions}
      className={styles.pipeline}
      panelClassName={styles.content}
    >
      {children}
    </EditorTabStrip>
  );
}
