export {
  type Catalog,
  type DeferredMessage,
  deferMessage,
  getTranslation,
  t,
  updateTranslations,
} from "./translate.ts";
