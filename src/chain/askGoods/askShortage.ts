import type { AddedLine } from '../../bill/goodsPicker/kit/BillStoreContext';
import { PopupHost } from '../../components/popup/PopupHost';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import { InventoryRemindModal } from '../../stock/upstreamRequisition/InventoryRemindModal';
import type { ModifiedSku, ShortSku } from '../../stock/upstreamRequisition/InventoryRemindStore';
import { upstreamGoodsApi } from '../upstreamGoodsApi';

/** Goods of an upstream that somebody wants, with their names. */
export interface WantedLine extends AddedLine {
  code: string;
  name: string;
  docId?: string;
  colorName: string;
  sizeName: string;
  rem: string;
}

export const lineKey = ({ spuId, colorId, sizeId }: Omit<AddedLine, 'num'>) =>
  [spuId, colorId, sizeId].join('_');

/** What the upstream has less of than is wanted. */
async function shortOf(lines: readonly WantedLine[], suppId: number | string) {
  const styleIds = [...new Set(lines.map(({ spuId }) => spuId))];
  const rows = await upstreamGoodsApi.stockOf(suppId, styleIds);
  const stock = new Map(rows.map(({ invKey, stockNum }) => [invKey, stockNum]));
  return lines.flatMap((line) => {
    const stockNum = stock.get(lineKey(line));
    return stockNum !== undefined && line.num > stockNum ? { line, stockNum } : [];
  });
}

/** The numbers to which the user agrees, `[]` if they stay, or nothing if he gave no answer. */
function askUser(data: ShortSku[], isWr: boolean) {
  return new Promise<ModifiedSku[] | undefined>((resolve) => {
    // Settled before it closes, which counts as no answer.
    const answer = (skus: ModifiedSku[]) => resolve(PopupHost.hide().then(() => skus));
    InventoryRemindModal.show(
      { data, isWr, autoModifyClick: answer, confirmClick: () => answer([]) },
      { onAbandoned: () => resolve(undefined) },
    );
  });
}

/**
 * Says before a request goes out what the upstream hasn't enough of. Gives the lines as they are to be
 * asked for, or nothing if the user gave no answer.
 */
export async function askShortage(
  lines: readonly WantedLine[],
  suppId: number | string,
  isWr: boolean,
): Promise<readonly WantedLine[] | undefined> {
  // It is a service, and no condition: without the numbers the upstream decides.
  const short = await withLoading(() => shortOf(lines, suppId)).catch(() => []);
  if (!short.length) return lines;
  const hasSeveral = new Set(lines.map(({ spuId }) => spuId)).size > 1;
  const skus = await askUser(
    short.map(({ line, stockNum }) => ({
      key: lineKey(line),
      stockNum,
      colorId: line.colorId,
      sizeId: line.sizeId,
      colorName: hasSeveral ? `${line.name} ${line.colorName}` : line.colorName,
      sizeName: line.sizeName,
    })),
    isWr,
  );
  if (!skus) return undefined;
  // Several styles may come in the same colour and size: the place says which one is meant.
  const nums = new Map(skus.map(({ stockNum }, place) => [lineKey(short[place].line), stockNum]));
  const fitting = lines
    .map((line) => ({ ...line, num: nums.get(lineKey(line)) ?? line.num }))
    .filter(({ num }) => num > 0);
  if (!fitting.length) throw new Error(t('upstreamHasNone'));
  return fitting;
}
