import { t } from "@sievelab/translations";

/** How a request to the backend failed; `originalStatus` is there when its answer was no JSON. */
interface SaveFailure {
  status: number | string;
  originalStatus?: number;
}

/** Says why the backend refused a save, where the user can do something about it; else null. */
export function getSaveErrorMessage({ status, originalStatus }: SaveFailure): string | null {
  const httpStatus = status === "PARSING_ERROR" ? originalStatus : status;
  if (httpStatus !== 413) return null;
  return t(
    "This workspace is too large to save. Try shortening the regex, reducing the test input, or removing some unit tests.",
  );
}
