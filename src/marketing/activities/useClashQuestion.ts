import { useEffect } from 'react';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { t } from '../../core/texts/i18n';
import type { DuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import type { ActivityEditStore } from './ActivityEditStore';
import { ActivityType } from './activityRule';

/** Goods that another activity has can be taken out of these at once. */
const TAKES_GOODS_OUT: ActivityType[] = [
  ActivityType.buyXFreeY,
  ActivityType.nthPiece,
  ActivityType.timeLimitDiscount,
];

/** Says which other activities have the goods of this one, and takes them out where that is possible. */
export function useClashQuestion(store: ActivityEditStore, page: DuoNewbieActivity) {
  const { kind } = store;
  useEffect(() => {
    async function tell() {
      const text = store.clash;
      if (!text || !page.valid()) return;
      const count = store.conflictingGoods.length;
      const isRemovable =
        text === 'currentTimeGoodsHasConflictTip' && TAKES_GOODS_OUT.includes(kind.type);
      if (!isRemovable) {
        const names = await store.namesInTheWay();
        if (page.valid()) AppAlert.alert(t('hint'), [t(text, { count }), ...names].join('\n'));
        return;
      }
      const message = t('confirmRemoveConflictingGoods', { count });
      const isSure = await asyncConfirmAlert({ message, showCancelBtn: true });
      if (isSure && page.valid()) store.removeConflictingGoods();
    }
    return store.watchConflicts(() => void tell().catch(showError), showError);
  }, [store, kind, page]);
}
