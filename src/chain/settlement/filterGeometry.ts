import type { ViewStyle } from 'react-native';

const DATE_WIDTH = 228;
const PRIMARY_MINIMUM = 180;
const GAP = 12;
const ITEM_WIDTH = 44;
const HEIGHT = 44;

const isUsable = (number: number) => Number.isFinite(number) && number > 0;

/** How the two filter bars stand in a row: side by side on a wide screen, otherwise below each other. */
export function getDuoChainCheckBalanceFilterGeometry(
  width: number,
  isDuoDevice: boolean,
  itemCount = 2,
  givenScale = 1,
) {
  const scale = isUsable(givenScale) ? givenScale : 1;
  const items = isUsable(itemCount) ? itemCount : 2;
  const dateWidth = Math.ceil(DATE_WIDTH * scale);
  const fits = width >= Math.ceil(PRIMARY_MINIMUM * scale) + dateWidth + GAP;
  const isStacked = !isUsable(width) || (isDuoDevice && !fits);
  const rest = isDuoDevice && !isStacked ? width - dateWidth - GAP : width;
  const widthOf = (own: number) => (isUsable(width) ? own : ('100%' as const));
  const bar = { height: HEIGHT, flexShrink: 0 };
  const item = { minWidth: ITEM_WIDTH, height: HEIGHT, paddingVertical: 0 };
  const dateBar = isStacked ? width : dateWidth;
  return {
    rowStyle: {
      flexDirection: isStacked ? 'column' : 'row',
      justifyContent: 'flex-start',
      columnGap: isDuoDevice && !isStacked ? GAP : 0,
      rowGap: isDuoDevice && isStacked ? GAP : 0,
    },
    primaryStyle: { ...bar, width: widthOf(rest) },
    dateStyle: { ...bar, width: widthOf(dateBar) },
    primaryItemStyle: {
      ...item,
      paddingRight: 8,
      maxWidth: isUsable(width) ? Math.max(ITEM_WIDTH, (rest - 16) / items) : 150,
    },
    dateItemStyle: {
      ...item,
      paddingRight: 0,
      columnGap: GAP,
      maxWidth: isUsable(width) ? Math.max(ITEM_WIDTH, dateBar - 16) : undefined,
    },
  } satisfies Record<string, ViewStyle>;
}

/** Keeps the last width that says something while a layout is on its way. */
export const updateDuoChainFilterRowWidth = (previous: number, measured: number) =>
  isUsable(measured) ? measured : previous;
