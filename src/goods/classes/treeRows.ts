import type { ClassTreeNode } from './ClassTreeNode';

export interface TreeRow extends ClassTreeNode {
  /** The place among the siblings, and their number. */
  index: number;
  max: number;
}

/** Is told of each node before it is placed, and may put rows of its own before it. */
export type WillSetRow = (rows: ClassTreeNode[], node: ClassTreeNode) => void;

/** The rows of a tree as far as it is open, each class before those below it. */
export function treeRows(
  nodes: readonly ClassTreeNode[],
  isOpen: (node: ClassTreeNode) => boolean,
  willSetRow?: WillSetRow,
): TreeRow[] {
  const rows: TreeRow[] = [];
  for (const [index, node] of nodes.entries()) {
    willSetRow?.(rows, node);
    rows.push({ ...node, index, max: nodes.length });
    if (node.child && isOpen(node)) rows.push(...treeRows(node.child, isOpen, willSetRow));
  }
  return rows;
}
