// For work that began before `page` and `store` were parted; goes with its last importer.
export * from "../page/index.ts";
export * from "../store/index.ts";
