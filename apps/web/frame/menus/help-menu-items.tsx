/*
 * Supplies the entries of the help menu as a fragment, to be placed inside a menu that the caller
 * provides. Some entries open dialogs through shared handles, the others lead to outside
 * addresses. Whether an address has a real host decides which submenus exist, so an installation
 * without such addresses gets a shorter menu. The `to` list of a submenu repeats the addresses of
 * its entries by hand, and both must change together, or the submenu can vanish while an entry
 * still works.
 */
import { hasRealHost } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import {
  Blocks,
  BookOpen,
  Handshake,
  Hash,
  Heart,
  Keyboard,
  LifeBuoy,
  Mail,
  MessageSquareWarning,
  Scale,
  Sparkles,
  Users,
} from "lucide-react";
import { type ComponentProps, useState } from "react";
import {
  changelogDialogHandle,
  keyboardShortcutsDialogHandle,
  licensesDialogHandle,
} from "../../connections/index.ts";
import {
  APPLICATION_DOCS_URL,
  BLUESKY_ACCOUNT_URL,
  COMMUNITY_CHAT_URL,
  DOCS_HOME_URL,
  ENGINES_DOCS_URL,
  ENTERPRISE_SPONSOR_DOCS_URL,
  FEATURE_HELP_LINKS,
  FEEDBACK_MAIL_URL,
  IRC_CHAT_URL,
  ISSUE_TRACKER_URL,
  LAYOUT_DOCS_URL,
  MCP_DOCS_URL,
  PRIVACY_DOCS_URL,
  REGEX_PARSER_DOCS_URL,
  SELF_HOSTING_DOCS_URL,
  SPONSOR_URL,
  UNIT_TESTS_DOCS_URL,
  X_ACCOUNT_URL,
} from "../../page/index.ts";
import { ShortcutHint, shortcuts } from "../../shortcuts/index.ts";
import {
  brandIcons,
  type IconComponent,
  MenuItem,
  MenuSeparator,
  NewIndicator,
  pageIcons,
  Submenu,
} from "../../ui/index.ts";
import { getChatNickname } from "./chat-nickname.ts";
import { OutsideLink } from "./outside-link.tsx";

/** What the documentation offers, with the name under which its use is counted. */
const guides: readonly { label: TextKey; to: string; topic: string }[] = [
  { label: "Getting started", to: APPLICATION_DOCS_URL, topic: "getting-started" },
  { label: "Workspace layout", to: LAYOUT_DOCS_URL, topic: "documentation" },
  { label: "Regex engines", to: ENGINES_DOCS_URL, topic: "regex-engines" },
  { label: "Unit tests", to: UNIT_TESTS_DOCS_URL, topic: "unit-tests" },
  { label: "Text Pipelines", to: FEATURE_HELP_LINKS.pipeline.docs, topic: "text-pipeline" },
  { label: "Privacy and local processing", to: PRIVACY_DOCS_URL, topic: "privacy" },
  { label: "Self-hosting", to: SELF_HOSTING_DOCS_URL, topic: "self-hosting" },
  { label: "All documentation", to: DOCS_HOME_URL, topic: "documentation" },
];

/** A submenu that is there while one of the addresses behind its entries leads anywhere. */
function OutsideLinksMenu({ to, ...submenu }: ComponentProps<typeof Submenu> & { to: string[] }) {
  // One real host is enough: if X has one and Bluesky doesn't, the community submenu stays, and
  // its entries are left to deal with their own addresses. With none, the result is false, for
  // which React draws nothing. `to` is taken out of the props because it serves this test alone.
  return to.some(hasRealHost) && <Submenu {...submenu} />;
}

/**
 * Stands in one of two places, so that the licenses can be reached with or without documentation.
 * Inside the documentation submenu it goes without an icon, like the guides beside it; on its own
 * in the main list it gets one, like its neighbours there.
 */
function LicensesItem({ icon }: { icon?: IconComponent }) {
  return (
    <MenuItem icon={icon} onClick={() => licensesDialogHandle.open(null)}>
      {t("Licenses and attribution")}
    </MenuItem>
  );
}

/** Where the user finds help, news, and the people behind the application. */
export function HelpMenuItems({ hasNews }: { hasNews: boolean }) {
  // The function itself is passed, not its result, so React calls it for the first render and
  // keeps the name after that. Called in each render, it would read the storage every time, and
  // where the storage keeps nothing, it would draw another name and change the chat link under the
  // user.
  const [nickname] = useState(getChatNickname);
  // The nickname goes into the IRC address in place of `<NICKNAME>`, unencoded, so its question
  // mark reaches the chat as it is. The guides use their label as key because the topic
  // "documentation" occurs twice among them. `hasNews` affects just the mark beside the first
  // entry; the entry itself stays, so older news can be read too.
  return (
    <>
      <MenuItem
        icon={Sparkles}
        endAdornment={<NewIndicator visible={hasNews} />}
        onClick={() => changelogDialogHandle.open(null)}
      >
        {t("What's New")}
      </MenuItem>
      <MenuSeparator />
      <OutsideLinksMenu
        icon={LifeBuoy}
        trigger={t("Assistance")}
        to={[COMMUNITY_CHAT_URL, IRC_CHAT_URL, FEEDBACK_MAIL_URL]}
      >
        <OutsideLink icon={brandIcons.discord} to={COMMUNITY_CHAT_URL}>
          {t("Get help on {1}", "Discord")}
        </OutsideLink>
        <OutsideLink icon={Hash} to={IRC_CHAT_URL.replace("<NICKNAME>", nickname)}>
          {t("Get help on {1}", "IRC")}
        </OutsideLink>
        <MenuSeparator />
        <OutsideLink icon={Mail} to={FEEDBACK_MAIL_URL}>
          {t("Send us an email")}
        </OutsideLink>
      </OutsideLinksMenu>
      <OutsideLink icon={MessageSquareWarning} to={ISSUE_TRACKER_URL}>
        {t("Feedback")}
      </OutsideLink>
      <MenuSeparator />
      {hasRealHost(DOCS_HOME_URL) ? (
        <Submenu icon={BookOpen} trigger={t("Documentation")}>
          {guides.map(({ label, to, topic }) => (
            <OutsideLink key={label} to={to} topic={topic}>
              {t(label)}
            </OutsideLink>
          ))}
          <MenuSeparator />
          <LicensesItem />
        </Submenu>
      ) : (
        <LicensesItem icon={Scale} />
      )}
      <OutsideLink icon={Blocks} to={MCP_DOCS_URL} topic="mcp">
        {t("AI & MCP")}
      </OutsideLink>
      <MenuItem
        icon={Keyboard}
        endAdornment={<ShortcutHint shortcut={shortcuts.showShortcuts} />}
        onClick={() => keyboardShortcutsDialogHandle.open(null)}
      >
        {t("Keyboard Shortcuts")}
      </MenuItem>
      <MenuSeparator />
      <OutsideLinksMenu
        icon={Users}
        trigger={t("Community")}
        to={[X_ACCOUNT_URL, BLUESKY_ACCOUNT_URL]}
      >
        <OutsideLink icon={brandIcons.x} to={X_ACCOUNT_URL}>
          {t("Follow us on {1}", "X")}
        </OutsideLink>
        <OutsideLink icon={brandIcons.bluesky} to={BLUESKY_ACCOUNT_URL}>
          {t("Follow us on {1}", "Bluesky")}
        </OutsideLink>
      </OutsideLinksMenu>
      <OutsideLinksMenu
        icon={pageIcons.regex}
        trigger={t("More from sievelab")}
        to={[REGEX_PARSER_DOCS_URL, SPONSOR_URL, ENTERPRISE_SPONSOR_DOCS_URL]}
      >
        <OutsideLink icon={pageIcons.regex} to={REGEX_PARSER_DOCS_URL}>
          {t("Get the Regex Parser")}
        </OutsideLink>
        <MenuSeparator />
        <OutsideLink icon={Heart} to={SPONSOR_URL}>
          {t("Become a Github Sponsor")}
        </OutsideLink>
        <OutsideLink icon={Handshake} to={ENTERPRISE_SPONSOR_DOCS_URL}>
          {t("Become an Enterprise Sponsor")}
        </OutsideLink>
      </OutsideLinksMenu>
    </>
  );
}
