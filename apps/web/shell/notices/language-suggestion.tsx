/*
 * Shows a toast that offers another language once the settings allow the question and a language
 * is found to suggest. Its buttons switch to that language, keep English or open the settings, and
 * each takes the toast away first or last. The effect owns the toast and removes it when the
 * conditions change.
 */
import { LANGUAGES, t } from "@sievelab/translations";
import { useEffect } from "react";
import { settingsDialogHandle } from "../../connections/index.ts";
import {
  findLanguageToSuggest,
  rememberLanguageSuggestion,
  switchLanguage,
  useToast,
} from "../../page/index.ts";
import { settingsUpdated, useAppDispatch, useAppSelector } from "../../store/index.ts";
import { Button, ToastActions, TranslatedText } from "../../ui/index.ts";

/** Offers the language of the system to a user who has English, at times and never against a "no". */
export function LanguageSuggestion() {
  const dispatch = useAppDispatch();
  // A pending nextLanguage rules the question out, so that this offer doesn't stand beside the one
  // for the language of an account.
  const mayAsk = useAppSelector(
    ({ settings, config }) =>
      settings.language === "ENGLISH" && !settings.nextLanguage && !config.isEmbedded,
  );
  const { toast, dismissToast } = useToast();

  useEffect(() => {
    const language = mayAsk ? findLanguageToSuggest() : null;
    if (!language) return;
    const name = LANGUAGES[language].text;
    // Reads id only when called, which is after the toast below has been made and id has its
    // value.
    const dismiss = () => dismissToast(id);
    const switchToIt = () => {
      dismiss();
      // The choice is in the store before the switch starts, since switching loads the pages anew.
      dispatch(settingsUpdated({ language }));
      void switchLanguage(language);
    };
    const keepEnglish = () => {
      rememberLanguageSuggestion({ dismissed: true });
      dismiss();
    };
    const showSettings = () => {
      dismiss();
      settingsDialogHandle.openWithPayload("language");
    };
    const settingsButton = <Button variant="text" text={t("Settings")} onClick={showSettings} />;
    const id = toast(
      <TranslatedText text="You can change this anytime in {1}." ph1={settingsButton} />,
      {
        title: t("Use sievelab in {1}?", name),
        actions: (
          <ToastActions>
            <Button variant="text" text={t("Use {1}", name)} onClick={switchToIt} />
            <Button variant="text" text={t("Keep English")} onClick={keepEnglish} />
          </ToastActions>
        ),
        timeout: 15_000,
        showCloseButton: false,
        allowSwipeDismiss: false,
        onClose: () => rememberLanguageSuggestion({ dismissed: false }),
      },
    );
    return dismiss;
  }, [dispatch, mayAsk, toast, dismissToast]);

  return null;
}
