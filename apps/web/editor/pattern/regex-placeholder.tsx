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
    const { key, ctrlKey, shiftKey, altKey, metaKey } = event;
    const isText = (key.length === 1 && key !== " " && !ctrlKey) || key === "Dead";
    const isPaste = ctrlKey ? key.toLowerCase() === "v" : shiftKey && key === "Insert";
    // All others are for the menu.
    const isForField = isText || isPaste || key === "Escape";
    if (!wasClicked.current || !isForField || altKey || metaKey) return;
    wasClicked.current = false;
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
