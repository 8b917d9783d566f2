/*
 * Draws the side panel that picks workspace type, order and flavours, where each choice is a link
 * to the address of the list it would bring. No state is held: a click navigates, and the marks
 * are read back from the address. The links build on useWantedQuery, which prefers a navigation
 * under way to the present location, so two quick clicks add up instead of the second undoing the
 * first.
 */
import { LIBRARY_ORDERS, type LibraryOrder } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import {
  ArrowBigDown,
  ArrowBigUp,
  Clock,
  Search,
  Shapes,
  TrendingDown,
  TrendingUp,
} from "lucide-react";
import { getFlavorIcon } from "../editor/pattern/flavors/index.ts";
import { getAllFlavorInfos } from "../engines/index.ts";
import { NavigationPanel } from "../frame/index.ts";
import { trackEvent } from "../page/index.ts";
import { type IconComponent, NavLink, pageIcons, Section } from "../ui/index.ts";
import { createLibraryUrl, useWantedQuery } from "./library-query.ts";

/**
 * All has no type, which equals the workspaceType of a query that names none: so it is marked as
 * current there, and its link carries no such parameter. The label serves as the key because the
 * type can be undefined.
 */
const workspaceTypes: { type?: string; label: TextKey; icon: IconComponent }[] = [
  { type: undefined, label: "All", icon: Shapes },
  { type: "regex", label: "Regex", icon: pageIcons.regex },
  { type: "text-pipeline", label: "Text Pipeline", icon: pageIcons["text-pipeline"] },
];

/**
 * As a Record over LibraryOrder this fails to type-check if the schema gains an order without a
 * label and icon here. The sequence in the panel comes from LIBRARY_ORDERS, not from this object.
 */
const orders: Record<LibraryOrder, { label: TextKey; icon: IconComponent }> = {
  MOST_RECENT: { label: "Most Recent", icon: Clock },
  MOST_UPVOTES: { label: "Most upvotes", icon: ArrowBigUp },
  MOST_DOWNVOTES: { label: "Most downvotes", icon: ArrowBigDown },
  HIGHEST_SCORE: { label: "Highest Score", icon: TrendingUp },
  LOWEST_SCORE: { label: "Lowest Score", icon: TrendingDown },
  RELEVANCE: { label: "Relevance", icon: Search },
};

/** Chooses what the library lists, and in which order. */
export function LibraryFilters() {
  const { query } = useWantedQuery();
  const { workspaceType, filterFlavors, orderBy, search } = query;
  // Without a search text createLibraryUrl replaces RELEVANCE with the default order, so a link
  // for it would lead to Highest Score and never be marked as its own choice.
  const offeredOrders = LIBRARY_ORDERS.filter((order) => order !== "RELEVANCE" || search !== "");
  // The flavours are not offered for text pipelines, because reading and writing the address both
  // discard them for that type.
  return (
    <NavigationPanel>
      <Section header={t("Workspace type")}>
        {workspaceTypes.map(({ type, label, icon: Icon }) => (
          <NavLink
            key={label}
            to={createLibraryUrl({ ...query, workspaceType: type })}
            icon={<Icon />}
            current={type === workspaceType}
          >
            {t(label)}
          </NavLink>
        ))}
      </Section>
      <Section header={t("Order By")}>
        {offeredOrders.map((order) => {
          const { label, icon: Icon } = orders[order];
          return (
            <NavLink
              key={order}
              to={createLibraryUrl({ ...query, orderBy: order })}
              icon={<Icon />}
              current={order === orderBy}
              onClick={() => trackEvent("library.sorted", { order })}
            >
              {t(label)}
            </NavLink>
          );
        })}
      </Section>
      {workspaceType !== "text-pipeline" && (
        <Section header={t("Filter by Flavor")}>
          {getAllFlavorInfos().map(({ flavor, label }) => {
            const Icon = getFlavorIcon(flavor);
            // Each flavour is a switch of its own. With javascript and python chosen, the link for
            // python leads to javascript alone, and the link for pcre2 leads to all three. The
            // tracked active value is the state after the click, hence the negation.
            const isChosen = filterFlavors.includes(flavor);
            const others = filterFlavors.filter((name) => name !== flavor);
            return (
              <NavLink
                key={flavor}
                to={createLibraryUrl({
                  ...query,
                  filterFlavors: isChosen ? others : [...others, flavor],
                })}
                icon={<Icon />}
                current={isChosen}
                onClick={() => trackEvent("library.filtered", { flavor, active: !isChosen })}
              >
                {label}
              </NavLink>
            );
          })}
        </Section>
      )}
    </NavigationPanel>
  );
}
