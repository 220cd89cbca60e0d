import dayjs from 'dayjs';
import { t } from '../../core/texts/i18n';
import type { Params, ServerResponse } from '../../net/NetClient';

/** By what a bill is looked up whose answer got lost. */
export interface SubmissionQuery {
  unitId: number | string;
  shopId: number | string;
  hashKey: string;
  /** "2026-03-05" */
  proDate: string;
}

type Ask<Reply> = (params: Params) => Promise<ServerResponse<Reply>>;

// Whatever a server says here is checked before it is believed.

export interface FoundBills {
  rows?: { id: unknown }[];
  total?: unknown;
}

export interface FoundBill {
  main?: { id?: unknown; hashKey?: unknown; unitId?: unknown; shopId?: unknown; billNo?: unknown };
}

interface Asks {
  findBills: Ask<FoundBills>;
  loadDetails: Ask<FoundBill>;
}

/** The number of a record, which a server may say as a text. */
export function positiveId(given: unknown) {
  const isWritten = typeof given === 'number' || (typeof given === 'string' && /^\d+$/.test(given));
  const id = isWritten ? Number(given) : 0;
  return Number.isSafeInteger(id) && id > 0 ? id : undefined;
}

const isDay = (text: string) =>
  /^\d{4}-\d{2}-\d{2}$/.test(text) && dayjs(text).format('YYYY-MM-DD') === text;

const invalid = (): never => {
  throw new Error(t('scanStorageRecoveryInvalidResult'));
};

/** The stored bill of a submission, or `val` 0. Whatever isn't surely that one bill is refused. */
export async function queryScanStorageSubmission(
  { unitId, shopId, hashKey, proDate }: SubmissionQuery,
  { findBills, loadDetails }: Asks,
): Promise<{ data: { val: number; billNo?: string } }> {
  const [unit, shop] = [unitId, shopId].map(positiveId);
  if (!unit || !shop || !hashKey?.trim() || !isDay(proDate)) {
    throw new Error(t('scanStorageRecoveryLegacy'));
  }
  const days = { proDateGte: proDate, proDateLte: proDate };
  const found = await findBills({
    jsonParam: { hashKey, shopId, ...days, pageNo: 1, pageSize: 2 },
    wrapper: false,
  });
  const { rows, total } = found.data ?? {};
  if (!Array.isArray(rows) || rows.length > 1) return invalid();
  if (total !== undefined && total !== null && String(total) !== String(rows.length))
    return invalid();
  if (!rows.length) return { data: { val: 0 } };
  const id = positiveId(rows[0].id) ?? invalid();
  const { data } = await loadDetails({ id, isPend: 0, wrapper: false });
  const main = data?.main ?? {};
  const isMeant =
    positiveId(main.id) === id &&
    main.hashKey === hashKey &&
    positiveId(main.unitId) === unit &&
    positiveId(main.shopId) === shop;
  if (!isMeant) return invalid();
  return { data: { val: id, ...(typeof main.billNo === 'string' && { billNo: main.billNo }) } };
}
