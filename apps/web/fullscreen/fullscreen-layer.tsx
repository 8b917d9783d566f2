import { Drawer } from "@base-ui/react/drawer";
import { type ReactNode, useEffect, useMemo, useRef, useState } from "react";
import type { Location } from "react-router";
import { ShortcutBoundary } from "../shortcuts/index.ts";
import { Backdrop, DialogHeader, joinClasses } from "../ui/index.ts";
import { FullscreenContext } from "./fullscreen-context.ts";
import styles from "./fullscreen-layer.module.css";

interface FullscreenLayerProps {
  /** It slides in when this becomes true. */
  isWanted: boolean;
  location: Location;
  title: ReactNode;
  headerActions?: ReactNode;
  className?: string;
  children: ReactNode;
  /** The user wants to close it. */
  onClose: () => void;
  /** It has closed. */
  onClosed: () => void;
}

/** A sheet that slides up over the whole page; its content learns its state from the context. */
export function FullscreenLayer({
  isWanted,
  location,
  title,
  headerActions,
  className,
  children,
  onClose,
  onClosed,
}: FullscreenLayerProps) {
  // It is drawn closed first: only what opens afterwards slides in.
  const [isOpen, setIsOpen] = useState(false);
  useEffect(() => setIsOpen(isWanted), [isWanted]);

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
