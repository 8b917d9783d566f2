/** How long the browser may take to begin reading the file, in milliseconds. */
const READING_TIME = 1000;

/** Has the browser save a file that the page has made. */
export function downloadBlob(blob: Blob, fileName: string): void {
  const address = URL.createObjectURL(blob);
  const link = document.createElement("a");
  link.href = address;
  link.download = fileName;
  document.body.append(link);
  try {
    link.click();
  } finally {
    link.remove();
    setTimeout(() => URL.revokeObjectURL(address), READING_TIME);
  }
}
