import {
  DEFAULT_UPSTREAM,
  DESKTOP_EDITIONS,
  DESKTOP_PRODUCTS,
  type DesktopProduct,
} from "@sievelab/shared";

/** One edition of the application, with what follows from its row in the table. */
export interface Edition {
  product: DesktopProduct;
  /** The user connects the application to a server of their own. */
  isEnterprise: boolean;
  /** The public server that belongs to the edition. */
  publicUpstream: string;
}

export function getEdition(name: string): Edition {
  const known = DESKTOP_EDITIONS.find((edition) => edition === name);
  if (!known) throw new Error(`There is no edition "${name}".`);
  const product = DESKTOP_PRODUCTS[known];
  return {
    product,
    isEnterprise: known === "enterprise",
    publicUpstream: product.upstream ?? DEFAULT_UPSTREAM,
  };
}

/** The edition of this build; the build puts its name in place of the variable. */
export const edition = getEdition(process.env.SIEVELAB_EDITION || "web");
