import type { ClassTreeNode } from './ClassTreeNode';

const MOST_LEVELS = 3;

/** The classes below which another one can stand. */
export const possibleParents = (
  nodes: readonly ClassTreeNode[],
  classId?: number | string,
): ClassTreeNode[] =>
  nodes
    .filter(({ key, level, isUse }) => isUse && level < MOST_LEVELS && key !== String(classId))
    .map(({ child, ...node }) => {
      const below = possibleParents(child ?? [], classId);
      return below.length ? { ...node, child: below } : node;
    });
