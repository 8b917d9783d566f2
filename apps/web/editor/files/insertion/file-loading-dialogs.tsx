/*
 * Chooses from the shared loading state which prompt is shown: the question how to open a file,
 * the request for a password, or else a notice while loading goes on.
 */
import { FilePasswordDialog } from "./file-password-dialog.tsx";
import { LoadingNotice } from "./loading-notice.tsx";
import { OpenFileDialog } from "./open-file-dialog.tsx";
import type { FileLoadingState } from "./use-file-loading.ts";

/** Asks what must be known of a file, and tells of one that takes long. */
export function FileLoadingDialogs({
  isLoading,
  progress,
  pendingFile,
  pendingPassword,
  onCancel,
}: FileLoadingState & { onCancel: () => void }) {
  // After a choice `pendingFile` stays set while `isLoading` turns true, so the open dialog shows
  // the progress and the notice must hold back.
  return (
    <>
      {pendingFile && (
        <OpenFileDialog
          {...pendingFile}
          isLoading={isLoading}
          progress={progress}
          onCancel={onCancel}
        />
      )}
      {isLoading && !pendingFile && !pendingPassword && (
        <LoadingNotice progress={progress} onCancel={onCancel} />
      )}
      {pendingPassword && <FilePasswordDialog {...pendingPassword} />}
    </>
  );
}
