/*
 * Lays out the library's buttons, icon buttons and links in their colours, variants, disabled and
 * loading states. The component holds no state and passes no click handlers, so the differences
 * between neighbours come from their props alone. It has to be mounted inside a router, which the
 * links need, and inside the providers the gallery sets up around it.
 */
import { Toolbar } from "@base-ui/react/toolbar";
import { Bug, Copy, Ellipsis, Search, Send, Settings, Trash2 } from "lucide-react";
import { DebuggerButton } from "../../../apps/web/connections/index.ts";
import {
  Button,
  CopyButton,
  IconButton,
  Link,
  LinkButton,
  ToolbarIconButton,
} from "../../../apps/web/ui/index.ts";
import { Row, Specimen } from "../specimen.tsx";

/**
 * Two bindings for one action: the Command key with F under osx, and Control with F as the
 * fallback. Being defined outside the component, it stays the same object in every render.
 */
const findShortcut = {
  osx: { key: "f", metaKey: true },
  fallback: { key: "f", ctrlKey: true },
};

/**
 * The links to /elsewhere are addresses within the router, while the one marked absolute has a
 * full address and opens in a new tab through its target. Icon buttons have no visible text, so
 * each one written with an icon here is given its words as a tooltip. The toolbar buttons stay
 * inside a Toolbar.Root, since Base UI moves the focus between a toolbar's items with the arrow
 * keys and needs the root to know which belong together.
 */
export function ButtonSpecimens() {
  return (
    <>
      <Specimen title="Buttons">
        <Row>
          <Button color="primary" text="Save" />
          <Button text="Save a Copy…" />
          <Button variant="subtle" text="Show all tests" />
          <Button variant="ghost" text="Cancel" />
        </Row>
        <Row>
          <Button color="danger" text="Delete forever" />
          <Button text="Retry" />
          <Button disabled text="Save" />
          <Button loading text="Exporting" />
          <Button loading color="primary" text="Saving" />
        </Row>
        <Row>
          <Button icon={Settings} text="Settings" allowCompact />
          <Button variant="ghost" color="danger" text="Remove" />
          <LinkButton to="/elsewhere" text="Open the library" />
        </Row>
        <Row>
          <span>
            Ask the <Button variant="text" text="AI assistant" /> or{" "}
            <Link to="/elsewhere">debug this regex</Link>, or read the{" "}
            <Link absolute to="https://example.org" target="_blank" withExternalIcon>
              documentation
            </Link>
          </span>
        </Row>
      </Specimen>

      <Specimen title="Icon buttons">
        <Row>
          <CopyButton copyText="a+" />
          <IconButton icon={Search} tooltip="Find" shortcut={findShortcut} />
          <IconButton icon={Ellipsis} tooltip="More" variant="subtle" />
          <IconButton icon={Trash2} tooltip="Delete" disabled />
          <IconButton icon={Copy} tooltip="Exporting" loading />
          <IconButton icon={Bug} tooltip="Pinned" aria-pressed />
          <IconButton icon={Trash2} tooltip="Remove" color="red" variant="ghost" />
          <IconButton icon={Send} tooltip="Send" color="primary" />
          <IconButton icon={Send} tooltip="Send now" color="primary" shape="square" />
          <DebuggerButton />
        </Row>
        <Row>
          <CopyButton copyText="a+" text="Copy link" variant="normal" />
          <Toolbar.Root aria-label="Text">
            <ToolbarIconButton icon={Copy} tooltip="Copy line" />
            <ToolbarIconButton icon={Search} tooltip="Search line" />
            <ToolbarIconButton icon={Trash2} tooltip="Delete line" disabled />
          </Toolbar.Root>
        </Row>
      </Specimen>
    </>
  );
}
