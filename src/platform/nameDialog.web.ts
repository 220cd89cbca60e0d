import type { View } from 'react-native';

const LONGEST = 80;

function firstText(node: Node) {
  const texts = document.createTreeWalker(node, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode.textContent?.trim();
    if (text) return text;
  }
  return undefined;
}

/** Whoever can't see it hears its title, or how it begins, when it opens. */
export function nameDialog(dialog: View | null) {
  const node = dialog as unknown as HTMLElement | null;
  const heading = node?.querySelector('[role=heading], h1, h2');
  const name = node && (heading?.textContent?.trim() || firstText(node));
  if (name) node.setAttribute('aria-label', name.slice(0, LONGEST));
}
