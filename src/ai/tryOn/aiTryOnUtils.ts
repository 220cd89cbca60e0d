import dayjs from 'dayjs';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { shopNow } from '../../core/numbers/DateUtl';
import { round } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import type { GoodsRow } from '../../goods/GoodsRow';

const MONTH = 'YYYY-MM';

export const thisMonth = () => dayjs(shopNow()).format(MONTH);

export const shiftYearMonth = (yearMonth: string, months: number) =>
  dayjs(`${yearMonth}-01`).add(months, 'month').format(MONTH);

/** No later month has any records yet. */
export const canGoNextMonth = (yearMonth: string) => yearMonth < thisMonth();

export function formatYearMonthCn(yearMonth: string) {
  const [year, month] = yearMonth.split('-');
  return t('aiTryOnMonth', { year, month: Number(month) });
}

/** Whole days between two times; nothing when one of them is missing or no date. */
export function daysBetween(from?: string, to?: string | Date): number | undefined {
  if (!from || !to) return undefined;
  const days = dayjs(to).startOf('day').diff(dayjs(from).startOf('day'), 'day');
  return Number.isNaN(days) ? undefined : days;
}

export function formatMd(value?: string) {
  const date = dayjs(value || Number.NaN);
  return date.isValid() ? date.format('M/D') : '';
}

/** Credits; a server may not say what something costs. */
export function formatCost(value: number) {
  if (!Number.isFinite(value)) return '—';
  return Number.isInteger(value) ? String(value) : round(value, 1).toFixed(1);
}

export const getGoodsImgUrl = ({ vxDocCaptions }: Pick<GoodsRow, 'vxDocCaptions'>) =>
  getUrlFromAllByHeight.getOrgFormDocVxCaption(vxDocCaptions?.docId)[0] ?? '';

/** The picture on the card that customers get. */
export function shareImage({ vxDocCaptions, docId }: Pick<GoodsRow, 'vxDocCaptions' | 'docId'>) {
  const { getCoverFormDocVxCaption, docURLWithWH } = getUrlFromAllByHeight;
  const [cover] = getCoverFormDocVxCaption(vxDocCaptions?.docId ?? [], 'h640');
  const [id] = docId?.split(',') ?? [];
  return cover || getGoodsImgUrl({ vxDocCaptions }) || docURLWithWH(id, 400, 400);
}
