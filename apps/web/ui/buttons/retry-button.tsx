/*
 * A button with a fixed, translated label; the caller does the repeating in `onRetry` and shows
 * its progress through `loading`.
 */
import { t } from "@sievelab/translations";
import { Button } from "./button.tsx";
import type { ButtonVariant } from "./button-content.tsx";

interface RetryButtonProps {
  variant?: ButtonVariant;
  loading?: boolean;
  onRetry: () => void;
}

/** Repeats what has failed. */
export function RetryButton({ variant, loading, onRetry }: RetryButtonProps) {
  return <Button variant={variant} loading={loading} text={t("Try again")} onClick={onRetry} />;
}
