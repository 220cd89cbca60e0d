import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { withLoading } from '../../components/popup/withLoading';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { TextKey } from '../../core/texts/i18n';
import type { GoodsPageProps } from '../../goods/list/GoodsIndexScreen';
import type { ShopBillRow } from '../shopBills/ShopBillCard';
import { type ShopBillTab, ShopBillTabs } from '../shopBills/ShopBillTabs';
import { ApplyGoodsRecordStore } from './ApplyGoodsRecordStore';
import { askBillApi } from './askBillApi';

const CHANGES = [
  EventTypes.APPLY_GOODS_BILL_SUCCESS,
  EventTypes.APPLY_GOODS_TO_END_SUCCESS,
  EventTypes.APPLY_GOODS_TO_MOVE_SUCCESS,
];

/** What the shop asked others for, and what others want from it. */
export const ApplyGoodsIndexScreen = observer(function ApplyGoodsIndexScreen({
  navigation,
  route,
  title,
}: GoodsPageProps) {
  const { apply, transferOut } = Features;
  const [own] = useState(() => new ApplyGoodsRecordStore(true));
  const [received] = useState(() => new ApplyGoodsRecordStore(false));

  async function answer(askBillIds: string[]) {
    const { data } = await withLoading(() =>
      askBillApi.loadApplyGoodsSummary({ wrapper: true, jsonParam: { askBillIds } }),
    );
    navigation.navigate('ApplyGoodsSummaryScreen', { data });
  }

  const tab = (key: string, name: TextKey, store: ApplyGoodsRecordStore): ShopBillTab => ({
    key,
    title: name,
    store,
    placeholder: 'searchShopBills',
    row: (item: ShopBillRow) => item,
    open: (id) => navigation.navigate('ApplyGoodsDetailsScreen', { id }),
  });

  const tabs: ShopBillTab[] = [];
  if (PermissionSvc.hasPermission(apply.check)) {
    tabs.push(tab('applyGoodsRecord', 'myRequisitions', own));
  }
  if (PermissionSvc.hasPermission(apply.receiveCheck)) {
    const maySend = PermissionSvc.hasPermission(transferOut.add);
    const batch = { title: 'answerTogether' as const, run: answer };
    tabs.push({
      ...tab('receivedGoodsRecord', 'receivedRequisitions', received),
      ...(maySend && { batch }),
    });
  }
  const add = () =>
    navigation.navigate('ApplyGooodsEditor', { successBackScreen: 'GoodsIndexScreen' });
  return (
    <ShopBillTabs
      title={title}
      tabs={tabs}
      firstTab={route.params?.isIncoming ? tabs.length - 1 : 0}
      navigation={navigation}
      changes={CHANGES}
      onAdd={PermissionSvc.hasPermission(apply.add) ? add : undefined}
    />
  );
});
