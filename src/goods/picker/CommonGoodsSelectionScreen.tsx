import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import type { ListParams } from '../../components/list/ListBaseStore';
import { TickedBar } from '../../components/list/TickedBar';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ChosenGoods } from '../goodsWithIds';
import { CommonGoodsSelectionStore, type GoodsSelection } from './CommonGoodsSelectionStore';
import { GoodsItemView } from './GoodsItemView';
import { GoodsSelectionPage } from './GoodsSelectionPage';
import { GoodsSelectionContext } from './useGoodsSelectionStore';

interface Params extends GoodsSelection {
  /** Offers to choose all goods that match the filters, instead of single ones. */
  enableSelAll?: boolean;
  onValueChanged?: (goods: ChosenGoods[]) => void;
  /** Saves the goods at once: the picker stays until that has succeeded. */
  submitNewlyGoodsFun?: (goods: ChosenGoods[]) => Promise<unknown> | unknown;
  onSelAllWithFilterParams?: (params: ListParams) => void;
}

/** Chooses the goods that an offer applies to, or one style to filter by. */
export const CommonGoodsSelectionScreen = observer(function CommonGoodsSelectionScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const [store] = useState(() => new CommonGoodsSelectionStore(route.params));

  return (
    <GoodsSelectionPage store={store} navigation={navigation}>
      <Footer store={store} params={route.params} goBack={() => navigation.goBack()} />
    </GoodsSelectionPage>
  );
});

interface FooterProps {
  store: CommonGoodsSelectionStore;
  params: Params;
  goBack: () => void;
}

const Footer = observer(function Footer({ store, params, goBack }: FooterProps) {
  const isConfirming = useRef(false);
  const { enableSelAll, onSelAllWithFilterParams, submitNewlyGoodsFun, onValueChanged } = params;
  const { ticked } = store;

  async function handOver() {
    if (ticked.isAllMatching) {
      onSelAllWithFilterParams?.(store.getSelAllFilterParams());
      return;
    }
    const goods = await store.selectedGoods();
    if (submitNewlyGoodsFun) await submitNewlyGoodsFun(goods);
    else onValueChanged?.(goods);
  }

  async function confirm() {
    if (isConfirming.current) return;
    if (submitNewlyGoodsFun && store.chosenNum === 0) {
      Toast.show(t('pleaseChooseGoods'));
      return;
    }
    isConfirming.current = true;
    try {
      await handOver();
      goBack();
    } catch (error) {
      showError(error);
    } finally {
      isConfirming.current = false;
    }
  }

  return (
    <TickedBar
      ticked={ticked}
      rows={store.dataSource}
      list={store}
      all={store.singleSelection ? 'none' : enableSelAll ? 'either' : 'loaded'}
      total={store.matching}
      action={t('confirm')}
      onPress={confirm}
      loadRows={() => store.tickedGoods()}
      renderItem={({ item }) => (
        <GoodsSelectionContext value={store}>
          <GoodsItemView goods={item} />
        </GoodsSelectionContext>
      )}
    />
  );
});
