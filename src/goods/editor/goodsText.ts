/*
 * Looks up the title of the editor row that stands for a form field, and adds the field's value
 * when it is one of COMMON or TYPED and no switch.
 */
import type { FieldText } from '../../core/saving/SharedRecord';
import type { GoodsEditStore } from './GoodsEditStore';
import type { goodsForm } from './goodsForm';
import { COMMON, SWITCHES, TYPED } from './goodsProperties';

export type GoodsForm = ReturnType<typeof goodsForm> & { id?: number; ver?: number };

/** The rows of the editor behind fields that are called otherwise. */
const ROWS: Record<string, string> = {
  colorIds: 'colorId',
  sizeIds: 'sizeId',
  barcode: 'bacodeGroup',
  propId: 'inmaterial',
  videoId: 'video',
  videoUrl: 'video',
  coverUrl: 'video',
  invWarningLower: 'invWarnMin|invWarnMax',
  invWarningUpper: 'invWarnMin|invWarnMax',
};

/** What the editor calls a field of its form. */
export function goodsText(
  { layout }: GoodsEditStore,
  field: string,
  { spuCommonDto, spuExtraDto }: GoodsForm,
): FieldText | undefined {
  const rows = layout.goodsUIItems;
  const name = (rows.get(field) ?? rows.get(ROWS[field]))?.title;
  // A name found in both parts takes its value from spuCommonDto, which is spread last.
  const value = { ...spuExtraDto, ...spuCommonDto }[field];
  const isRead = [...COMMON, ...TYPED].includes(field) && !SWITCHES.includes(field);
  // Without a row the result is undefined; a switch or a missing value leaves the title alone.
  return name && isRead && value !== undefined ? { name, value } : name;
}
