import { t } from "@sievelab/translations";
import { createContext, useContext } from "react";
import { Button } from "../../../ui/index.ts";

/** Opens the file picker of the surrounding editor; null where none takes files. */
export const FileBrowseContext = createContext<(() => void) | null>(null);

/** Lets the user pick files for the editor in whose placeholder it stands. */
export function BrowseFilesButton({ label = t("browse") }: { label?: string }) {
  const openFiles = useContext(FileBrowseContext);
  return (
    <>
      <Button variant="text" text={label} disabled={!openFiles} onClick={() => openFiles?.()} />
      {/* Keeps the full stop of its sentence from going to the next row alone. */}
      {"\u2060"}
    </>
  );
}
