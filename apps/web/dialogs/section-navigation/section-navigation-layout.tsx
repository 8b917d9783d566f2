import type { ReactElement, ReactNode, Ref } from "react";
import { type IconComponent, MenuSelect, NavButton, NavLink } from "../../ui/index.ts";
import styles from "./section-navigation-layout.module.css";

interface SectionNavigationItem {
  value: string;
  label: string;
  icon?: IconComponent;
  /** The fragment of an element in the content, for an item that leads there by scrolling. */
  href?: string;
  description?: string;
}

interface SectionNavigationLayoutProps {
  /** Names both the navigation and the content. */
  ariaLabel: string;
  /** At least one. */
  items: readonly SectionNavigationItem[];
  value: string;
  onValueChange: (value: string) => void;
  search?: ReactElement;
  /** Stands in the place of the items while something is searched for. */
  searchResults?: ReactElement | null;
  contentRef?: Ref<HTMLElement>;
  children: ReactNode;
}

/** The inside of a dialog with many sections: beside them, or above in a narrow window, the way to each. */
export function SectionNavigationLayout({
  ariaLabel,
  items,
  value,
  onValueChange,
  search,
  searchResults,
  contentRef,
  children,
}: SectionNavigationLayoutProps) {
  return (
    <div className={styles.layout}>
      <div className={styles.navigation} data-searching={searchResults ? "" : undefined}>
        {search && <div className={styles.search}>{search}</div>}
        {searchResults ?? (
          <>
            <MenuSelect
              className={styles.select}
              ariaLabel={ariaLabel}
              items={items}
              value={value}
              onValueChange={onValueChange}
            />
            <nav aria-label={ariaLabel} className={styles.items}>
              {items.map((item) => (
                <NavigationItem
                  key={item.value}
                  item={item}
                  isActive={item.value === value}
                  onChoose={() => onValueChange(item.value)}
                />
              ))}
            </nav>
          </>
        )}
      </div>
      <section
        ref={contentRef}
        aria-label={ariaLabel}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: by keyboard it scrolls only with the focus
        tabIndex={0}
        className={styles.content}
      >
        {children}
      </section>
    </div>
  );
}

function NavigationItem({
  item: { label, icon: Icon, href, description },
  isActive,
  onChoose,
}: {
  item: SectionNavigationItem;
  isActive: boolean;
  onChoose: () => void;
}) {
  if (href === undefined) {
    return (
      <NavButton icon={Icon && <Icon />} aria-current={isActive || undefined} onClick={onChoose}>
        {label}
      </NavButton>
    );
  }
  return (
    // The browser itself marks the link whose target is in view.
    <NavLink
      absolute
      to={href}
      className={styles.link}
      endAdornment={description && <span className={styles.description}>{description}</span>}
      onClick={(event) => {
        event.preventDefault();
        onChoose();
      }}
    >
      {label}
    </NavLink>
  );
}
