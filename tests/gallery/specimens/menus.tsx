/*
 * Shows drop-down menus, a context menu and the side navigation, with their entries in various
 * states. The state in MenuSpecimens backs the radio group, the checkbox entry and the section
 * select, while the other entries are fixed by their props. One entry reaches beyond the
 * component: it opens the settings dialog through a shared handle whose root is drawn by the
 * dialog specimens, so both have to be on the page for it to show. The links need a router around
 * them.
 */
import { ContextMenu } from "@base-ui/react/context-menu";
import { Menu } from "@base-ui/react/menu";
import { ChevronDown, FileText, History, Search, Settings } from "lucide-react";
import { useState } from "react";
import { settingsDialogHandle } from "../../../apps/web/connections/index.ts";
import {
  Badge,
  Button,
  ContextMenuPopup,
  CopyButton,
  MenuCheckboxItem,
  MenuGroup,
  MenuItem,
  MenuLinkItem,
  MenuPopup,
  MenuRadioGroup,
  MenuRadioItem,
  MenuSelect,
  MenuSeparator,
  NavButton,
  NavLink,
  pageIcons,
  Section,
  Submenu,
} from "../../../apps/web/ui/index.ts";
import styles from "../gallery.module.css";
import { Row, Specimen } from "../specimen.tsx";

/**
 * JSX takes a tag in lower case for an HTML element, so an icon looked up by key needs a
 * capitalised name before it can be drawn.
 */
const Match = pageIcons.match;
/**
 * The hyphen in the key rules out dot access, and with it a tag such as pageIcons.name written in
 * place.
 */
const UnitTests = pageIcons["unit-tests"];

export function MenuSpecimens() {
  // Has to equal the value of a radio entry, "pcre2", and not the text it shows, "PCRE2". Choosing
  // another entry passes its value to the setter, and the group marks the entry whose value
  // matches.
  const [flavor, setFlavor] = useState("pcre2");
  // Kept here and not in the entry, so the tick outlasts the popup even if its content is
  // unmounted on closing.
  const [wraps, setWraps] = useState(true);
  // Names one of the select's two items by value; the label and the description are only for
  // display.
  const [section, setSection] = useState("explanation");
  // Menu entries take an icon as a component, as in icon={Search}, while the navigation takes an
  // element, as in icon={<History />}; the two cannot be swapped. Through render, Base UI puts the
  // trigger's behaviour on the library's own Button. A memory router starts at "/", so the "Match"
  // link points to the current page and the one to /elsewhere does not, whereas isActive on
  // "Version 2" is set by hand. "Default Flavor" sends the payload "defaultFlavor", which the
  // settings dialog then repeats in its text.
  return (
    <>
      <Specimen title="Menus">
        <Row>
          <Menu.Root>
            <Menu.Trigger render={<Button text="Tab menu" endAdornment={<ChevronDown />} />} />
            <MenuPopup align="start">
              <MenuItem icon={Search} endAdornment="Ctrl F">
                Find…
              </MenuItem>
              <MenuItem icon={FileText}>Load files…</MenuItem>
              <CopyButton variant="menu" copyText="a+" />
              <MenuSeparator />
              <MenuItem endAdornment="F2">Rename</MenuItem>
              <MenuItem disabled>Move left</MenuItem>
              <MenuItem isLoading>Exporting</MenuItem>
              <MenuCheckboxItem checked={wraps} onCheckedChange={setWraps}>
                Wrap lines
              </MenuCheckboxItem>
              <MenuSeparator />
              <MenuItem variant="danger">Delete</MenuItem>
            </MenuPopup>
          </Menu.Root>

          <Menu.Root>
            <Menu.Trigger render={<Button text="Flavor menu" endAdornment={<ChevronDown />} />} />
            <MenuPopup align="start">
              <MenuGroup label="Flavor">
                <MenuRadioGroup label="Flavor" value={flavor} onValueChange={setFlavor}>
                  <MenuRadioItem icon={pageIcons.regex} value="pcre2">
                    PCRE2
                  </MenuRadioItem>
                  <MenuRadioItem icon={pageIcons.regex} value="javascript">
                    JavaScript
                  </MenuRadioItem>
                  <MenuRadioItem icon={pageIcons.regex} value="python">
                    Python
                  </MenuRadioItem>
                </MenuRadioGroup>
              </MenuGroup>
              <MenuSeparator />
              <Submenu icon={Settings} trigger="More">
                <MenuLinkItem external absolute to="https://example.org">
                  Documentation
                </MenuLinkItem>
                <MenuLinkItem isActive to="/">
                  Version 2
                </MenuLinkItem>
                <MenuLinkItem disabled to="/elsewhere">
                  Version 3
                </MenuLinkItem>
              </Submenu>
              <MenuItem onClick={() => settingsDialogHandle.openWithPayload("defaultFlavor")}>
                Default Flavor
              </MenuItem>
            </MenuPopup>
          </Menu.Root>

          <ContextMenu.Root>
            <ContextMenu.Trigger>A right click opens a menu here</ContextMenu.Trigger>
            <ContextMenuPopup label="Text">
              <MenuItem>Select all</MenuItem>
            </ContextMenuPopup>
          </ContextMenu.Root>
        </Row>
      </Specimen>

      <Specimen title="Navigation">
        <div className={styles.window}>
          <Section header="Manage Workspace">
            <NavButton icon={<History />} submenu>
              Current Version: <strong>4</strong>
            </NavButton>
            <NavButton loading icon={<History />}>
              Saving
            </NavButton>
            <NavButton disabled disabledTooltip="Sign in first" icon={<FileText />}>
              Publish to Library
            </NavButton>
          </Section>
          <Section header="Editor">
            <NavLink to="/" icon={<Match />}>
              Match
            </NavLink>
            <NavLink to="/elsewhere" icon={<UnitTests />} endAdornment={<Badge>6</Badge>}>
              Unit Tests with a name that is far too long
            </NavLink>
            <NavButton tone="accent">Update now</NavButton>
            <NavButton tone="danger">Delete workspace</NavButton>
          </Section>
          <Section header="Nothing in here" />
          <MenuSelect
            ariaLabel="Section"
            value={section}
            onValueChange={setSection}
            items={[
              { value: "explanation", label: "Explanation", description: "What the pattern says" },
              { value: "assistant", label: "AI Assistant", description: "Ask it", isNew: true },
            ]}
          />
        </div>
      </Specimen>
    </>
  );
}
