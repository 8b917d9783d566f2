import { buildQueryString } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { ArrowLeft, ArrowRight } from "lucide-react";
import { useLocation } from "react-router";
import { type IconComponent, Link, Tooltip } from "../ui/index.ts";
import styles from "./account-pagination.module.css";

/** How many pages on either side of the present one have a link. */
const REACH = 2;

/** The pages to link, in their order; null stands for a gap. Nothing for a single page. */
export function listPageLinks(pages: number, current: number): (number | null)[] {
  if (pages < 2) return [];
  const first = Math.max(2, current - REACH);
  const last = Math.min(pages - 1, current + REACH);
  const near = Array.from({ length: Math.max(last - first + 1, 0) }, (_, index) => first + index);
  return [1, ...(first > 2 ? [null] : []), ...near, ...(last + 1 < pages ? [null] : []), pages];
}

/** The address of another page of what is shown. */
function usePageAddress(page: number): string {
  const { search, hash } = useLocation();
  return `?${buildQueryString({ page }, search)}${hash}`;
}

function PaginationLink({ page, active }: { page: number; active: boolean }) {
  return (
    <Link
      noTheme
      to={usePageAddress(page)}
      className={styles.page}
      aria-current={active ? "page" : undefined}
    >
      {page}
    </Link>
  );
}

/** Keeps its place while there is nothing to go to, so that the pages do not move. */
function PaginationArrow({
  page,
  visible,
  icon: Icon,
  label,
}: {
  page: number;
  visible: boolean;
  icon: IconComponent;
  label: string;
}) {
  return (
    <Tooltip text={label}>
      <Link
        noTheme
        to={usePageAddress(Math.max(page, 1))}
        className={styles.page}
        aria-label={label}
        data-hidden={!visible || undefined}
      >
        <Icon />
      </Link>
    </Tooltip>
  );
}

interface AccountPaginationProps {
  pages: number;
  currentPage: number;
}

/** The way to the other pages of a list. */
export function AccountPagination({ pages, currentPage }: AccountPaginationProps) {
  const current = Math.min(pages, currentPage);
  const links = listPageLinks(pages, current);
  if (links.length === 0) return null;
  return (
    <nav className={styles.pagination} aria-label={t("Pages")}>
      <PaginationArrow
        page={current - 1}
        visible={current > 1}
        icon={ArrowLeft}
        label={t("Previous page")}
      />
      {links.map((page, index) =>
        page === null ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: a gap is known by its place alone
          <span key={`gap ${index}`} className={styles.page}>
            …
          </span>
        ) : (
          <PaginationLink key={page} page={page} active={page === current} />
        ),
      )}
      <PaginationArrow
        page={current + 1}
        visible={current < pages}
        icon={ArrowRight}
        label={t("Next page")}
      />
    </nav>
  );
}
