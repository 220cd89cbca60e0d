import { UIManager } from 'react-native';

type Callback = (
  x: number,
  y: number,
  width: number,
  height: number,
  pageX: number,
  pageY: number,
) => void;

let waiting: [HTMLElement, Callback][] = [];

/** Where a view lies in its parent, and its parent in the window. */
function measure(node: HTMLElement): Parameters<Callback> | undefined {
  const parent = node.parentElement;
  if (!node.isConnected || !parent) return undefined;
  const { left, top } = node.getBoundingClientRect();
  if (node.offsetParent === parent) {
    const x = node.offsetLeft + parent.clientLeft - parent.scrollLeft;
    const y = node.offsetTop + parent.clientTop - parent.scrollTop;
    return [x, y, node.offsetWidth, node.offsetHeight, left, top];
  }
  const outer = parent.getBoundingClientRect();
  return [left - outer.left, top - outer.top, node.offsetWidth, node.offsetHeight, left, top];
}

function measureWaiting() {
  const measured = waiting.map(([node, callback]) => ({ place: measure(node), callback }));
  waiting = [];
  for (const { place, callback } of measured) if (place) callback(...place);
}

// The library asks each view and all its ancestors for their places, one view after another, and
// answers in between: for the rows of a long list that takes longer than drawing them.
Object.assign(UIManager, {
  measure(node: HTMLElement | null, callback: Callback) {
    if (!node) return;
    if (!waiting.length) setTimeout(measureWaiting);
    waiting.push([node, callback]);
  },
});
