interface Tree<Item> {
  keyOf(item: Item): string;
  childrenOf(item: Item): readonly Item[];
  /** The item that stands for all: it is never chosen beside others. */
  isAll(item: Item): boolean;
}

/** Chooses or drops one of several items, and with it what lies one and two levels below it. */
export function toggleBranch<Item>(
  chosen: readonly Item[],
  item: Item,
  { keyOf, childrenOf, isAll }: Tree<Item>,
): Item[] {
  const children = childrenOf(item);
  const below = [...children, ...children.flatMap(childrenOf)];
  const chosenKeys = new Set(chosen.map(keyOf));
  if (chosenKeys.has(keyOf(item))) {
    const dropped = new Set([item, ...below].map(keyOf));
    return chosen.filter((other) => !dropped.has(keyOf(other)));
  }
  if (isAll(item)) return [item];
  return [
    ...chosen.filter((other) => !isAll(other)),
    item,
    ...below.filter((other) => !chosenKeys.has(keyOf(other))),
  ];
}
