import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { withLoading } from '../../components/popup/withLoading';
import { type TextKey, t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { navigationRef } from '../../navigation/navigationRef';
import { operation } from '../../net/operation';
import { GoodsApi } from '../GoodsApi';
import type { BatchRange, GoodsBatchOptionsStore } from './GoodsBatchOptionsStore';

/** The server works on it; its records tell what became of each goods. */
export const tellStarted = (message: TextKey, records: string) =>
  AppAlert.alert(t('hint'), t(message), [
    { text: t('batchRecords'), onPress: () => navigationRef.navigate(records) },
    { text: t('understood') },
  ]);

export const trackBatch = (batchAction: string, more?: Record<string, string>) =>
  track('UA_GOODS', { step: 'batchOperate', batchAction, ...more });

const agrees = (message: string, confirmBtnTxt: string, title?: string) =>
  asyncConfirmAlert({ title, message, confirmBtnTxt, showCancelBtn: true });

/** Everything that a filter finds is named by its number and asked for. */
export const agreesToAll = ({ isAll, allGoods: goods }: BatchRange) =>
  !isAll || agrees(t('batchOpeCurFilGoods', { goods }), t('confirm'), t('allSelConfirm'));

/** Stops goods, or takes them into use again. */
export async function enableOrDisableGoods(store: GoodsBatchOptionsStore, disable: boolean) {
  const range = await store.range();
  const { isAll, allGoods: goods, count, spuRange } = range;
  const isDisableTitle = t(disable ? 'stopUsing' : 'startUse');
  const num = disable ? await withLoading(() => store.stockOf(range)) : 0;
  const stock = num > 0 ? [t('stoppedStockLeft', { num })] : [];
  const question = (text: string) => [...stock, text].join('\n');
  const isSure = await (isAll
    ? agrees(
        question(t('batchSetWhenNoSel', { goods, isDisableTitle })),
        t('confirm'),
        t('allSelConfirm'),
      )
    : agrees(
        question(t('isBatchXSelGoods', { isDisableTitle, lengthStr: count })),
        isDisableTitle,
      ));
  if (!isSure) return;
  const apiKey = disable ? 'vx-dres-spu-disableByWhere' : 'vx-dres-spu-enableByWhere';
  await withLoading(() => store.run({ apiKey, spuRange }, GoodsApi.goodsFlagChanged));
  trackBatch(disable ? 'disable' : 'enable');
  tellStarted('adjustmentTaskStartTip', store.option.records);
}

const deleteGoods = operation('vx-dres-spu-deleteInBatch');

export async function onBatchDel(store: GoodsBatchOptionsStore) {
  const range = await store.range();
  if (!(await agrees(t('allGoodsWillBeDeleteTip'), t('delete'), t('reminder')))) return;
  if (!(await agreesToAll(range))) return;
  const { spuRange } = range;
  await withLoading(() => store.run({ spuRange }, deleteGoods));
  tellStarted('delTaskStartTip', store.option.records);
}
