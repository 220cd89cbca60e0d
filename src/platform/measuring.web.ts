import { UIManager } from 'react-native';

type Callback = (
  x: number,
  y: number,
  width: number,
  height: number,
  pageX: number,
  pageY: number,
) => void;

interface Waiting {
  node: HTMLElement;
  width: number;
  height: number;
  callback: Callback;
}

let waiting: Waiting[] = [];

/** Where a view lies in its parent, and in the window. */
function placeOf(node: HTMLElement) {
  const parent = node.parentElement;
  if (!node.isConnected || !parent) return undefined;
  const { left, top } = node.getBoundingClientRect();
  if (node.offsetParent === parent) {
    const x = node.offsetLeft + parent.clientLeft - parent.scrollLeft;
    const y = node.offsetTop + parent.clientTop - parent.scrollTop;
    return { x, y, left, top };
  }
  const outer = parent.getBoundingClientRect();
  return { x: left - outer.left, y: top - outer.top, left, top };
}

function measureWaiting() {
  const measured = waiting.map((one) => ({ ...one, place: placeOf(one.node) }));
  waiting = [];
  for (const { place, width, height, callback } of measured) {
    if (place) callback(place.x, place.y, width, height, place.left, place.top);
  }
}

// The library asks each view and all its ancestors for their places, one view after another, and
// answers in between: for the rows of a long list that takes longer than drawing them.
Object.assign(UIManager, {
  measure(node: HTMLElement | null, callback: Callback) {
    if (!node) return;
    // The size is taken at once: browsers tell no more of one that has changed and changed back since.
    const { offsetWidth: width, offsetHeight: height } = node;
    // What lies on a covered page keeps its size, as on phones.
    if (!width && !height && !node.getClientRects().length) return;
    if (!waiting.length) setTimeout(measureWaiting);
    waiting.push({ node, width, height, callback });
  },
});
