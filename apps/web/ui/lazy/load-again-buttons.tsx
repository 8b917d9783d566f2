import { t } from "@sievelab/translations";
import { Button } from "../buttons/button.tsx";
import type { ButtonVariant } from "../buttons/button-content.tsx";
import { useUiEnvironment } from "../ui-environment.tsx";

interface LoadAgainButtonsProps {
  variant: ButtonVariant;
  /** How often it was tried again already. */
  retryAttempt: number;
  retry: () => void;
}

/** Fetch what has not come, and the whole page when that was in vain. */
export function LoadAgainButtons({ variant, retryAttempt, retry }: LoadAgainButtonsProps) {
  const { reloadPage } = useUiEnvironment();
  return (
    <>
      <Button variant={variant} text={t("Retry")} onClick={retry} />
      {retryAttempt > 0 && (
        <Button variant={variant} text={t("Reload page")} onClick={reloadPage} />
      )}
    </>
  );
}
