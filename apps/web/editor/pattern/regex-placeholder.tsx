import type { RegexFlavor } from "@sievelab/regex-parser";
import { type KeyboardEvent, useRef, useState } from "react";
import { TranslatedText } from "../../ui/index.ts";
import { FlavorSwitcher } from "./flavors/index.ts";

interface RegexPlaceholderProps {
  flavor: RegexFlavor;
  readOnly?: boolean;
  /** Gives the focus to the pattern. */
  onType: () => void;
}

/**
 * Asks for a pattern, and names its flavour. Who clicks into an empty field may hit the name and see
 * its menu: what is typed then is meant for the field all the same.
 */
export function RegexPlaceholder({ onType, ...props }: RegexPlaceholderProps) {
  const wasClicked = useRef(false);
  const [menu, setMenu] = useState(0);

  function handleKeyDown(event: KeyboardEvent) {
    const { key, ctrlKey, altKey, metaKey } = event;
    // Shift, before a sign that needs it.
    if (event.nativeEvent.getModifierState(key)) return;
    // Others go through the menu, which then looks for the entries that begin with a letter.
    const isText = (key.length === 1 && key !== " ") || key === "Dead";
    wasClicked.current &&= isText;
    if (!wasClicked.current || ctrlKey || altKey || metaKey) return;
    event.stopPropagation();
    // The browser writes into what has the focus when this returns.
    onType();
    // Another one in its place closes the menu.
    setMenu(menu + 1);
  }

  return (
    <span
      onPointerDownCapture={() => {
        wasClicked.current = true;
      }}
      onKeyDownCapture={handleKeyDown}
    >
      <TranslatedText
        text="Insert your {1} regular expression here"
        ph1={<FlavorSwitcher key={menu} {...props} />}
      />
    </span>
  );
}
