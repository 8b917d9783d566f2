import { createSelectorCreator, lruMemoize } from "@reduxjs/toolkit";

/**
 * Makes a selector that remembers its last result. The library's own keeps a result for every text
 * that it ever saw, and with it the text.
 */
export const createSelector = createSelectorCreator({
  memoize: lruMemoize,
  argsMemoize: lruMemoize,
});
