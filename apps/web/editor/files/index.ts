export { BrowseFilesButton } from "./insertion/browse-files-button.tsx";
export { FileInsertionArea } from "./insertion/file-insertion-area.tsx";
