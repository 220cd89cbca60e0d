import { searchFor } from '../../core/texts/searchable';
import { TextUtl } from '../../core/texts/TextUtl';
import { type ClassTreeNode, flatNodes } from './ClassTreeNode';

/** The classes of all levels whose name, remark or pinyin has the text, as a flat list. */
export function findClasses(nodes: readonly ClassTreeNode[], text: string): ClassTreeNode[] {
  const isFound = searchFor(text);
  return flatNodes(nodes).flatMap((node) => {
    const { title, rem } = node;
    const isNamed = isFound(title, rem);
    const spelled = isNamed ? '' : TextUtl.pyMatchFunc(title, text);
    if (!isNamed && !spelled) return [];
    const highlights = [text, spelled].filter(Boolean);
    return [{ ...node, level: 0, parentKey: '', child: undefined, highlights }];
  });
}
