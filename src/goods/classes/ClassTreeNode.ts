/** A goods class as the server's tree gives it. */
export interface ClassOption {
  id: number;
  /** The name. */
  value: string;
  /** 1 for a top class. */
  deep: number;
  /** 1 while in use. */
  flag: number;
  rem?: string;
  items?: ClassOption[];
}

/** A goods class as lists draw it. */
export interface ClassTreeNode {
  /** The class id; without one the node stands for all classes. */
  key?: string;
  type: 'normal' | 'separator';
  level: number;
  title: string;
  selected: boolean;
  isExpand: boolean;
  /** The ids of the classes above, each followed by a comma. */
  parentKey: string;
  /** The same with the own id. */
  totalKey: string;
  isUse: boolean;
  rem?: string;
  /** The words by which a search found the class. */
  highlights?: string[];
  child?: ClassTreeNode[];
}

/** The nodes for classes that lie under these ancestors. */
export function getTreeList(options: readonly ClassOption[], path: string): ClassTreeNode[] {
  return options.map(({ id, value, deep, flag, rem, items }) => {
    const totalKey = `${path}${id},`;
    return {
      key: String(id),
      type: 'normal',
      level: deep,
      title: value,
      selected: false,
      isExpand: true,
      parentKey: path,
      totalKey,
      isUse: flag === 1,
      rem,
      ...(items?.length && { child: getTreeList(items, totalKey) }),
    };
  });
}

/** All nodes of a tree, each before those below it. */
export const flatNodes = (nodes: readonly ClassTreeNode[]): ClassTreeNode[] =>
  nodes.flatMap((node) => [node, ...flatNodes(node.child ?? [])]);
