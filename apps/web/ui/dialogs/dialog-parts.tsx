import { Dialog } from "@base-ui/react/dialog";
import { t } from "@sievelab/translations";
import { X } from "lucide-react";
import type { ComponentProps, ReactNode, Ref } from "react";
import { Button } from "../buttons/button.tsx";
import { IconButton } from "../buttons/icon-button.tsx";
import { joinClasses } from "../class-names.ts";
import styles from "./dialog-parts.module.css";

const escapeKey = { osx: { key: "Escape" }, fallback: { key: "Escape" } };

/** Closes the dialog that it stands in. */
export function DialogCloseButton({
  ref,
  className,
  disabled,
}: {
  ref?: Ref<HTMLButtonElement>;
  className?: string;
  disabled?: boolean;
}) {
  return (
    <Dialog.Close
      ref={ref}
      disabled={disabled}
      render={
        <IconButton
          variant="ghost"
          padding="medium"
          icon={X}
          tooltip={t("Close")}
          shortcut={escapeKey}
          className={className}
        />
      }
    />
  );
}

interface DialogHeaderProps {
  /** The title, which names the dialog. */
  children: ReactNode;
  /** Lets code move the focus to the title, say after the content was exchanged. */
  titleRef?: Ref<HTMLHeadingElement>;
  /** Stands before the title: a way back, for instance. */
  leadingAction?: ReactNode;
  /** Stand between the title and the close button. */
  actions?: ReactNode;
  /** Keeps the dialog from being closed here. */
  isLoading?: boolean;
  showCloseButton?: boolean;
  /** Lets the dialog give the focus to the close button first. */
  closeButtonRef?: Ref<HTMLButtonElement>;
}

/** The title of a dialog or a drawer, with what closes it. */
export function DialogHeader({
  children,
  titleRef,
  leadingAction,
  actions,
  isLoading,
  showCloseButton = true,
  closeButtonRef,
}: DialogHeaderProps) {
  return (
    <header className={styles.header}>
      {leadingAction}
      <Dialog.Title ref={titleRef} tabIndex={titleRef ? -1 : undefined} className={styles.title}>
        {children}
      </Dialog.Title>
      {actions}
      {showCloseButton && <DialogCloseButton ref={closeButtonRef} disabled={isLoading} />}
    </header>
  );
}

/** A header that holds nothing but the title. */
export function DialogTitleBar({ children }: { children: ReactNode }) {
  return <DialogHeader showCloseButton={false}>{children}</DialogHeader>;
}

/** The part of a dialog that scrolls. */
export function DialogBody({ className, ...rest }: ComponentProps<"div">) {
  return <div className={joinClasses(styles.body, className)} {...rest} />;
}

interface DialogFooterProps {
  /** The actions. */
  children?: ReactNode;
  /** A remark that takes the room before the actions. */
  leading?: ReactNode;
  showCloseButton?: boolean;
}

export function DialogFooter({ children, leading, showCloseButton }: DialogFooterProps) {
  return (
    <footer className={styles.footer}>
      {leading && <div className={styles.leading}>{leading}</div>}
      {children}
      {showCloseButton && <Dialog.Close render={<Button text={t("Close")} />} />}
    </footer>
  );
}
