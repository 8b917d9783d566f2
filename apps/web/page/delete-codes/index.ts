export {
  type DeleteCodeEntry,
  forgetDeleteCodes,
  getDeleteCodeEntry,
  rememberDeleteCodes,
  toDeleteCodeEntry,
  type WorkspaceAddress,
} from "./delete-codes.ts";
export { useDeleteCodeEntry } from "./use-delete-codes.ts";
