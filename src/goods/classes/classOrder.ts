import type { ClassTreeNode } from './ClassTreeNode';
import type { SortMove } from './MoveButtons';

/** The list with one entry at another place. */
export function moved<Item>(list: readonly Item[], index: number, move: SortMove): Item[] {
  const rest = [...list];
  const [item] = rest.splice(index, 1);
  const places: Record<SortMove, number> = {
    top: 0,
    up: Math.max(0, index - 1),
    down: index + 1,
    bottom: rest.length,
  };
  rest.splice(places[move], 0, item);
  return rest;
}

/** The tree with one class moved among its siblings. */
export function moveClass(
  nodes: readonly ClassTreeNode[],
  { key, parentKey }: Pick<ClassTreeNode, 'key' | 'parentKey'>,
  move: SortMove,
): ClassTreeNode[] {
  const [ancestor, ...others] = parentKey.split(',').filter(Boolean);
  if (!ancestor) {
    const index = nodes.findIndex((node) => node.key === key);
    return index < 0 ? [...nodes] : moved(nodes, index, move);
  }
  const below = { key, parentKey: others.join() };
  return nodes.map((node) =>
    node.key === ancestor && node.child
      ? { ...node, child: moveClass(node.child, below, move) }
      : node,
  );
}

/** What the server keeps of the order: each class's place among its siblings, counted from 1. */
export const showOrders = (nodes: readonly ClassTreeNode[]): { id: number; showOrder: number }[] =>
  nodes.flatMap(({ key, child = [] }, index) => [
    { id: Number(key), showOrder: index + 1 },
    ...showOrders(child),
  ]);
