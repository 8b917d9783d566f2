const addresses = import.meta.glob<string>("../catalogs/*.json", {
  query: "?url",
  import: "default",
  eager: true,
});

/** Where the pages fetch the texts of each language, by the name of the catalog's file. */
export const CATALOG_ADDRESSES: ReadonlyMap<string, string> = new Map(
  Object.entries(addresses).map(([path, address]) => [path.replace(/^.*\//, ""), address]),
);
