import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { t } from '../../core/texts/i18n';
import { ownedNavigation } from '../../duo/ownedNavigation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActivityEditPage, type ActivityEditParams } from '../activities/ActivityEditPage';
import type { GoodsRule } from './goodsRule';
import { TLDiscountActEditStore } from './TLDiscountActEditStore';

/** A time-limited discount: goods that cost less for some days. */
export const TLDiscountActEditor = observer(function TLDiscountActEditor(
  props: ScreenProps<ActivityEditParams | undefined>,
) {
  const [store] = useState(() => new TLDiscountActEditStore(props.route.params));
  const { canEdit, kind } = store;

  function title() {
    if (!store.record) return t('addDiscount');
    return canEdit ? t('editDiscount') : store.record.actName || t('timeLimitDiscount');
  }

  async function openGoods(isAdding: boolean) {
    const { rules, startDate, endDate } = store;
    const { navigate } = ownedNavigation(props.navigation);
    const editor = 'TLDiscountActGoodsEditor';
    if (!canEdit && !isAdding) return navigate(editor, { rules, enableEdit: false });
    if (!startDate || !endDate) return AppAlert.alert(t('hint'), t('pleaseSetActTime'));
    try {
      await withLoading(() => store.findConflicts());
      if (store.isAllTaken) return AppAlert.alert(t('hint'), t('cannotCreateFullReductionNow'));
      navigate(editor, {
        rules,
        enableEdit: true,
        conflictSpuIds: store.conflictSpu,
        shouldAutoJumpToChooseScreen: isAdding || !rules.length,
        ...(isAdding
          ? {
              async saveHandler(edited: GoodsRule[]) {
                await store.saveRules(edited);
                EventBus.emit(kind.updated);
              },
            }
          : { onConfirm: (edited: GoodsRule[]) => store.updateActRules(edited) }),
      });
    } catch (error) {
      showError(error);
    }
  }

  return <ActivityEditPage {...props} store={store} title={title()} openGoods={openGoods} />;
});
