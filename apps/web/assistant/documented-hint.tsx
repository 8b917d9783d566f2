import { hasRealHost } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import { FEATURE_HELP_LINKS, trackEvent } from "../page/index.ts";
import { Link, TranslatedText } from "../ui/index.ts";

interface DocumentedHintProps {
  /** With {1} in the place of the link. */
  text: TextKey;
  /** The same without it, for an application whose documentation is nowhere to be read. */
  textWithoutLink: TextKey;
}

/** A hint that leads to what is written about the assistant. */
export function DocumentedHint({ text, textWithoutLink }: DocumentedHintProps) {
  const address = FEATURE_HELP_LINKS.assistant.docs;
  if (!hasRealHost(address)) return <p>{t(textWithoutLink)}</p>;
  const link = (
    <Link
      absolute
      to={address}
      onClick={() => trackEvent("docs.clicked", { topic: "ai-assistant" })}
    >
      {t("Documentation")}
    </Link>
  );
  return <TranslatedText tag="p" text={text} ph1={link} />;
}
