export { BaseButton } from "./buttons/base-button.ts";
export { Button } from "./buttons/button.tsx";
export { CopyButton } from "./buttons/copy-button.tsx";
export { type CopyText, NoResultError } from "./buttons/copy-text.ts";
export { downloadBlob } from "./buttons/download-blob.ts";
export { IconButton, type IconButtonProps, ToolbarIconButton } from "./buttons/icon-button.tsx";
export { Link } from "./buttons/link.tsx";
export { LinkButton } from "./buttons/link-button.tsx";
export { RetryButton } from "./buttons/retry-button.tsx";
export { joinClasses } from "./class-names.ts";
export { Backdrop } from "./dialogs/backdrop.tsx";
export {
  ConfirmDialogPopup,
  type ConfirmDialogPopupProps,
  PortalConfirmDialogPopup,
} from "./dialogs/confirm-dialog-popup.tsx";
export {
  DialogBody,
  DialogCloseButton,
  DialogFooter,
  DialogHeader,
  DialogTitleBar,
} from "./dialogs/dialog-parts.tsx";
export {
  DialogPopup,
  type DialogPopupProps,
  PortalDialogPopup,
} from "./dialogs/dialog-popup.tsx";
export { AlertDialogRoot, DialogRoot, useBusyDialog } from "./dialogs/dialog-root.tsx";
export { FullscreenDialogLayout } from "./dialogs/fullscreen-dialog-layout.tsx";
export {
  LazyDialog,
  type LazyDialogProps,
  LazyPayloadDialog,
  LazyPopup,
} from "./dialogs/lazy-dialog.tsx";
export { MessageDialogPopup } from "./dialogs/message-dialog-popup.tsx";
export { Confetti } from "./effects/confetti.tsx";
export { Checkbox } from "./forms/checkbox.tsx";
export { ChipCombobox } from "./forms/chip-combobox.tsx";
export { FormField, FormFieldGroup } from "./forms/form-field.tsx";
export { NumberField } from "./forms/number-field.tsx";
export { PreviewChip } from "./forms/preview-chip.tsx";
export { SearchableSelect } from "./forms/searchable-select.tsx";
export { SegmentedControl } from "./forms/segmented-control.tsx";
export { MultiSelect, Select } from "./forms/select.tsx";
export type { SelectOption } from "./forms/select-option.ts";
export { Slider } from "./forms/slider.tsx";
export { TagInput } from "./forms/tag-input.tsx";
export { TextArea } from "./forms/text-area.tsx";
export { TextInput } from "./forms/text-input.tsx";
export { ToggleSwitch } from "./forms/toggle-switch.tsx";
export { brandIcons } from "./icons/brand-icons.tsx";
export type { IconComponent } from "./icons/icon.ts";
export { pageIcons, quickrefCategoryIcons } from "./icons/page-icons.ts";
export { Badge, NewIndicator } from "./indicators/badge.tsx";
export { LoadingOverlay } from "./indicators/loading-overlay.tsx";
export { CircularProgress, ProgressRing } from "./indicators/progress-ring.tsx";
export { Spinner, SpinnerIcon } from "./indicators/spinner.tsx";
export { TestStatusIcon } from "./indicators/test-status-icon.tsx";
export { UsageMeter } from "./indicators/usage-meter.tsx";
export { ErrorBoundary } from "./lazy/error-boundary.tsx";
export { createLateComponent } from "./lazy/late-component.tsx";
export { createLazyPanel } from "./lazy/lazy-panel.tsx";
export { loadAfter } from "./lazy/use-lazy-component.ts";
export { Ledger, LedgerBody, LedgerRow } from "./lists/ledger.tsx";
export { MetaList, MetaListItem } from "./lists/meta-list.tsx";
export { SortableList } from "./lists/sortable-list.tsx";
export { StatDefinition } from "./lists/stat-definition.tsx";
export { LazyMarkdownContainer } from "./markdown/lazy-markdown-container.tsx";
export {
  MenuCheckboxItem,
  MenuItem,
  MenuLinkItem,
  MenuRadioGroup,
  MenuRadioItem,
  Submenu,
} from "./menus/menu-items.tsx";
export {
  ContextMenuPopup,
  MenuGroup,
  MenuPopup,
  type MenuPopupProps,
  MenuSeparator,
} from "./menus/menu-popup.tsx";
export { MenuSelect } from "./menus/menu-select.tsx";
export { NavButton } from "./navigation/nav-button.tsx";
export { NavLink } from "./navigation/nav-link.tsx";
export { Section } from "./navigation/section.tsx";
export { Announcement } from "./notices/announcement.tsx";
export { Callout } from "./notices/callout.tsx";
export { EmptyState } from "./notices/empty-state.tsx";
export { QueryState } from "./notices/query-state.tsx";
export { useRetry } from "./notices/use-retry.ts";
export { type ResizeBounds, ResizeHandle } from "./panels/resize-handle.tsx";
export { GeneratedText } from "./text/generated-text.tsx";
export { PanelHeading } from "./text/panel-heading.tsx";
export { Divider, SectionHeading } from "./text/section-heading.tsx";
export { TranslatedText } from "./text/translated-text.tsx";
export { getCharacterLabel } from "./text/whitespace-runs.ts";
export {
  tabClass,
  tellingSpaceClass,
  visibleSpacesClass,
  WhitespaceText,
  WhitespaceVisualizer,
} from "./text/whitespace-text.tsx";
export { ToastActions, type ToastData, ToastProvider, ToastViewport } from "./toasts/toasts.tsx";
export { InfoPopover } from "./tooltips/info-popover.tsx";
export type { KeyChord } from "./tooltips/key-names.ts";
export { PopoverSurface } from "./tooltips/popover-surface.tsx";
export { ShortcutKeys } from "./tooltips/shortcut-keys.tsx";
export {
  Tooltip,
  type TooltipActions,
  TooltipPortalContext,
  type TooltipProps,
  TooltipProvider,
} from "./tooltips/tooltip.tsx";
export { TooltipCard } from "./tooltips/tooltip-card.tsx";
export { type UiEnvironment, UiEnvironmentProvider, useUiEnvironment } from "./ui-environment.tsx";
