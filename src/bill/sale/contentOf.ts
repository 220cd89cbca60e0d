interface SoldLine {
  tenantSpuId: number | string;
  colorId?: number | string;
  sizeId?: number | string;
  num: number | string;
  realPrice?: number | string;
}

/** Goods, quantities and prices of a sale: while they stay, so does what it comes to. Gifts cost nothing. */
export const contentOf = (lines: readonly SoldLine[]) =>
  lines
    .filter(({ realPrice }) => Number(realPrice))
    .map(({ tenantSpuId, colorId, sizeId, num, realPrice }) =>
      [tenantSpuId, colorId, sizeId, num, realPrice].map((part) => Number(part) || 0).join(),
    )
    .sort()
    .join(';');
