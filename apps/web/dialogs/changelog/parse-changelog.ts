/** What one version of the application has brought. */
export interface ChangelogRelease {
  /** Three numbers such as 1.0.0, or Unreleased. */
  version: string;
  date?: string;
  markdown: string;
}

const releaseHeading =
  /^#{1,2}[ \t]+(?:Version[ \t]+)?(Unreleased|\d+\.\d+\.\d+)(?:[ \t]+-[ \t]+(.+))?$/gm;

/** Cuts a changelog into its releases. What stands before the first one belongs to none. */
export function parseChangelog(text: string): ChangelogRelease[] {
  const headings = [...text.matchAll(releaseHeading)];
  return headings.map(({ 0: line, 1: version = "", 2: date, index }, position) => ({
    version,
    date,
    markdown: text.slice(index + line.length, headings[position + 1]?.index).trim(),
  }));
}
