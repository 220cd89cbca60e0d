import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ListFilters } from '../../../components/filter/ListFilters';
import { FormFooter } from '../../../components/form/FormFooter';
import { PagedList } from '../../../components/list/PagedList';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { BatchedGoods } from '../../GoodsApi';
import { tellStarted } from '../batchActions';
import { AdjustSpuCell } from './AdjustSpuCell';
import { GoodsBatchEnableAndDisableDetailStore } from './GoodsBatchEnableAndDisableDetailStore';

const RECORDS = 'GoodsBatchEnableAndDisableRecordScreen';

interface Props extends Pick<ScreenProps, 'navigation'> {
  store: GoodsBatchEnableAndDisableDetailStore;
  title: string;
}

/** The goods of a record; the button undoes for the ticked ones what was done. */
const GoodsStateDetails = observer(function GoodsStateDetails({ store, title, navigation }: Props) {
  async function stopAgain() {
    const isAll = !store.ticked.size;
    const range = await (isAll
      ? withLoading(() => store.buildAutoQueryOperationRange())
      : store.buildManualOperationRange());
    const message = t('isBatchXSelGoods', {
      isDisableTitle: t('stopUsing'),
      lengthStr: range.count,
    });
    if (isAll && !(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    await withLoading(() => store.stop(range));
    tellStarted('adjustmentTaskStartTip', RECORDS);
  }

  async function restore() {
    await withLoading(() => store.restore());
    tellStarted('adjustmentTaskStartTip', RECORDS);
  }

  const run = () => (store.enableGoods ? stopAgain() : restore()).catch(showError);

  function toggle(goods: readonly BatchedGoods[]) {
    if (!store.toggle(goods)) Toast.show(t('selectedGoodsMax5000Tip'));
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItem={t('selectAll')}
        onRightClickHandler={() => withLoading(() => store.loadAll()).then(toggle, showError)}
      />
      <DuoContentSafeAreaView>
        <ListFilters
          store={store}
          navigation={navigation}
          hint={t('searchByCodeName')}
          showScan={false}
        />
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <GoodsOfRecord store={store} goods={item} onPress={() => toggle([item])} />
          )}
        />
        <FormFooter text={t(store.enableGoods ? 'stopAgain' : 'restoreGoods')} onClick={run} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface CellProps extends Pick<Props, 'store'> {
  goods: BatchedGoods;
  onPress: () => void;
}

/** A tick draws only its own row again. */
const GoodsOfRecord = observer(function GoodsOfRecord({ store, goods, onPress }: CellProps) {
  if (!store.canSelect(goods)) return <AdjustSpuCell goods={goods} />;
  const isTicked = store.ticked.has(goods);
  return <AdjustSpuCell goods={goods} isTicked={isTicked} onPress={onPress} />;
});

export function GoodsBatchEnableAndDisableDetailScreen({
  navigation,
  route,
}: ScreenProps<{ id: number; enableGoods: boolean }>) {
  const { id, enableGoods } = route.params;
  const [store] = useState(() => new GoodsBatchEnableAndDisableDetailStore(id, enableGoods));
  const title = t(enableGoods ? 'startUse' : 'noUse');
  return <GoodsStateDetails store={store} title={title} navigation={navigation} />;
}

export function GoodsBatchDelDetailsScreen({ route, navigation }: ScreenProps<{ id: number }>) {
  const [store] = useState(() => new GoodsBatchEnableAndDisableDetailStore(route.params.id, false));
  return <GoodsStateDetails store={store} title={t('deletedGoods')} navigation={navigation} />;
}
