import { LANGUAGES, t } from "@sievelab/translations";
import { useEffect } from "react";
import { switchLanguage, useToast } from "../../page/index.ts";
import { settingsUpdated, useAppDispatch, useAppSelector } from "../../store/index.ts";
import { Button, ToastActions } from "../../ui/index.ts";

/**
 * Offers the language of an account that has just come to this window. It never changes by itself: all
 * pages load anew for it, beneath the user's hands. Whoever doesn't answer has it from the next start on.
 */
export function AccountLanguage() {
  const dispatch = useAppDispatch();
  const language = useAppSelector(({ settings }) => settings.nextLanguage);
  const { toast, dismissToast } = useToast();

  useEffect(() => {
    if (!language) return;
    const { text: name } = LANGUAGES[language];
    const switchToIt = () => {
      dismissToast(id);
      dispatch(settingsUpdated({ language }));
      void switchLanguage(language);
    };
    const id = toast(t("Use sievelab in {1}?", name), {
      actions: (
        <ToastActions>
          <Button variant="text" text={t("Use {1}", name)} onClick={switchToIt} />
        </ToastActions>
      ),
      timeout: 15_000,
    });
    return () => dismissToast(id);
  }, [dispatch, language, toast, dismissToast]);

  return null;
}
