import { Drawer } from "@base-ui/react/drawer";
import { type ReactNode, useMemo, useRef } from "react";
import type { Location } from "react-router";
import { ShortcutBoundary } from "../shortcuts/index.ts";
import { Backdrop, DialogHeader, FullscreenContext, joinClasses } from "../ui/index.ts";
import styles from "./fullscreen-layer.module.css";

interface FullscreenLayerProps {
  isOpen: boolean;
  location: Location;
  title: ReactNode;
  headerActions?: ReactNode;
  className?: string;
  children: ReactNode;
  /** The user wants to close it. */
  onClose: () => void;
  /** It has closed and its animation has ended. */
  onClosed: () => void;
}

/** A sheet that slides up over the whole page; its content learns its state from the context. */
export function FullscreenLayer({
  isOpen,
  location,
  title,
  headerActions,
  className,
  children,
  onClose,
  onClosed,
}: FullscreenLayerProps) {
  const closeButton = useRef<HTMLButtonElement>(null);
  const state = useMemo(() => ({ isOpen, location }), [isOpen, location]);
  return (
    <FullscreenContext value={state}>
      <Drawer.Root
        open={isOpen}
        onOpenChange={(open) => {
          if (!open) onClose();
        }}
        onOpenChangeComplete={(open) => {
          if (!open) onClosed();
        }}
      >
        <Drawer.Portal>
          <ShortcutBoundary>
            <Backdrop />
            <Drawer.Viewport className={styles.viewport}>
              <Drawer.Popup
                className={joinClasses(styles.popup, className)}
                initialFocus={closeButton}
              >
                <DialogHeader actions={headerActions} closeButtonRef={closeButton}>
                  {title}
                </DialogHeader>
                <Drawer.Content className={styles.body}>{children}</Drawer.Content>
              </Drawer.Popup>
            </Drawer.Viewport>
          </ShortcutBoundary>
        </Drawer.Portal>
      </Drawer.Root>
    </FullscreenContext>
  );
}
