/** How far the pages of tabs, which lie side by side, are moved for one of them. */
export const getChainStockPageOffset = (width: number, index?: number, fallback = 0) =>
  width * Math.max(0, index || fallback);
