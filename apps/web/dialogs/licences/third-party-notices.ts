/** The licences of what the application is made of, as the build has gathered them. */
export interface ThirdPartyNotices {
  /** The texts by the names of the components. */
  notices: Record<string, string>;
  /** Where the sources are that a licence asks to offer: a web address, or a path of the pages. */
  sources: Record<string, string>;
}

/** The names of the components in alphabetical order. */
export function sortComponents(notices: ThirdPartyNotices["notices"]): string[] {
  return Object.keys(notices).sort((a, b) => a.localeCompare(b));
}

/** Writes all licences as one text. */
export function joinNotices({ notices }: ThirdPartyNotices): string {
  return sortComponents(notices)
    .map((name) => `${name}\n\n${notices[name]}\n`)
    .join("\n");
}
