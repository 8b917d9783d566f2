import { changelogDialogHandle } from "../../connections/index.ts";
import { trackEvent, useNewFeatureIndicator } from "../../page/index.ts";
import { LazyPayloadDialog } from "../../ui/index.ts";

const loadPopup = async () => (await import("./changelog-popup.tsx")).ChangelogPopup;

/** Holds the news of every version. Who has opened them is told of no new version any more. */
export function ChangelogDialog() {
  const { markSeen } = useNewFeatureIndicator({ id: "whats-new", ttl: 30 });
  return (
    <LazyPayloadDialog
      handle={changelogDialogHandle}
      loadPopup={loadPopup}
      getPopupProps={() => ({})}
      onOpenChange={(isOpen) => {
        if (!isOpen) return;
        trackEvent("changelog.opened");
        markSeen();
      }}
    />
  );
}
