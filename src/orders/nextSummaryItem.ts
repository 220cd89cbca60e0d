/** The entry after the current one, and after the last one the first again. */
export const nextSummaryItem = <Item extends { key: string }>(items: Item[], { key }: Item) =>
  items[(items.findIndex((item) => item.key === key) + 1) % items.length];
