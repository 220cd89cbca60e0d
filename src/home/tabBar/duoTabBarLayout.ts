interface BarInput {
  isDuo: boolean;
  /** 0 where no rail stands beside the panes. */
  railWidth: number;
}

/** The rail takes the header's buttons over; what is left are the titles of the pages. */
export function getDuoHomeTabBarLayout({ isDuo, railWidth }: BarInput) {
  if (!isDuo) return { showHeaderActions: true, paddingTop: 0 };
  const showHeaderActions = railWidth === 0;
  const containerHeight = showHeaderActions ? 108 : 64;
  return { showHeaderActions, containerHeight, paddingTop: 24, tabsHeight: 40 };
}

const MIN_TAB_WIDTH = 96;
const MOST_TABS = 3;

/** At most three tabs share the width; the chosen one stands at the left as far as there are more. */
export function getDuoHomeTabScrollLayout(stripWidth: number, count: number, index: number) {
  const width = Number.isFinite(stripWidth) && stripWidth > 0 ? stripWidth : 0;
  const itemWidth = Math.max(MIN_TAB_WIDTH, width / Math.min(Math.max(count, 1), MOST_TABS));
  const largestOffset = Math.max(0, itemWidth * count - width);
  const offset = width && Math.min(Math.max(index, 0) * itemWidth, largestOffset);
  return { itemWidth, offset };
}
