import { Toast } from "@base-ui/react/toast";
import { t } from "@sievelab/translations";
import { Check, Copy, TriangleAlert } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import type { IconComponent } from "../icons/icon.ts";
import { MenuItem } from "../menus/menu-items.tsx";
import { Button } from "./button.tsx";
import { type CopyText, canCopy, NoResultError, writeToClipboard } from "./copy-text.ts";
import { IconButton, type IconButtonProps } from "./icon-button.tsx";

type CopyState = "idle" | "copying" | "copied" | "failed";

/** How long the button tells how the last copy went. */
const RESULT_DURATION_MS = 2000;

const stateIcons: Record<CopyState, IconComponent> = {
  idle: Copy,
  copying: Copy,
  copied: Check,
  failed: TriangleAlert,
};

interface CopyOptions {
  getCopyText?: () => CopyText;
  copyText?: string | null;
  /** Told in a notice when the text has been copied. */
  successMessage?: string;
}

/** The state of one copying control, and its click handler. */
function useCopy({ getCopyText, copyText = null, successMessage }: CopyOptions) {
  const [state, setState] = useState<CopyState>("idle");
  const isCopying = useRef(false);
  const resetTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const toasts = Toast.useToastManager();
  useEffect(() => () => clearTimeout(resetTimer.current), []);

  function showResult(result: "copied" | "failed") {
    clearTimeout(resetTimer.current);
    resetTimer.current = setTimeout(() => setState("idle"), RESULT_DURATION_MS);
    setState(result);
  }

  /** Answers whether something was copied. */
  async function copy(): Promise<boolean> {
    if (isCopying.current) return false;
    if (!canCopy()) {
      const description = t("Copying to the clipboard is not available in this browser");
      toasts.add({ type: "warning", description });
      showResult("failed");
      return false;
    }
    isCopying.current = true;
    try {
      const text = getCopyText ? getCopyText() : copyText;
      if (text === null) return false;
      clearTimeout(resetTimer.current);
      setState("copying");
      // The text first: if it fails, it says more than the clipboard that waited for it.
      await Promise.all([text, writeToClipboard(text)]);
      if (successMessage) toasts.add({ type: "success", description: successMessage });
      showResult("copied");
      return true;
    } catch (error) {
      const description =
        error instanceof NoResultError
          ? error.message
          : t("Unable to copy to the clipboard. Please try again.");
      toasts.add({ type: "error", description });
      showResult("failed");
      return false;
    } finally {
      isCopying.current = false;
    }
  }

  return { state, copy };
}

interface CopyButtonProps
  extends CopyOptions,
    Omit<IconButtonProps, "variant" | "color" | "icon" | "onClick"> {
  /** Makes it a button with this label, or names the menu entry. */
  text?: string;
  /** "menu" makes it an entry of a menu. */
  variant?: "normal" | "ghost" | "subtle" | "menu";
}

/** Copies a text and says for a moment how that went. */
export function CopyButton({
  className,
  text,
  padding,
  variant = "ghost",
  getCopyText,
  copyText,
  tooltip = t("Copy to clipboard"),
  successMessage,
  disabled,
  ...rest
}: CopyButtonProps) {
  const { state, copy } = useCopy({ getCopyText, copyText, successMessage });
  const button = useRef<HTMLButtonElement>(null);
  const label = {
    idle: tooltip,
    copying: t("Copying"),
    copied: t("Copied"),
    failed: t("Copy failed"),
  }[state];
  const shared = {
    className,
    disabled,
    icon: stateIcons[state],
  };

  if (variant === "menu") {
    return (
      <MenuItem {...shared} isLoading={state === "copying"} onClick={copy}>
        {state === "idle" ? (text ?? label) : label}
      </MenuItem>
    );
  }

  async function handleClick() {
    // The button was disabled while it copied, which may have cost it the focus.
    if (await copy()) button.current?.focus();
  }
  if (text !== undefined) {
    return (
      <Button
        ref={button}
        variant={variant}
        loading={state === "copying"}
        {...shared}
        {...rest}
        text={state === "idle" ? text : label}
        onClick={handleClick}
      />
    );
  }
  return (
    <IconButton
      ref={button}
      variant={variant}
      padding={padding}
      tooltip={label}
      loading={state === "copying"}
      {...shared}
      {...rest}
      onClick={handleClick}
    />
  );
}
