import { observer } from 'mobx-react-lite';
import type { TransferListItem } from '../../bill/history/transfers/TransferListItem';
import type { TransfersHistoryStore } from '../../bill/history/transfers/TransfersHistoryStore';
import { TransfersTypes } from '../../bill/history/transfers/TransfersTypes';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import type { GoodsPageProps } from '../../goods/list/GoodsIndexScreen';
import type { ShopBillRow } from './ShopBillCard';
import { type ShopBillTab, ShopBillTabs } from './ShopBillTabs';

/** A transfer as its card shows it. */
export function transferRow(
  item: Omit<TransferListItem, 'transfersSum'> & { transfersSum?: string },
): ShopBillRow {
  const { transfersOut: from, transfersIn: to, transfersNum, transfersSum, counted } = item;
  return {
    ...item,
    from,
    to,
    figures: [
      counted ?? `${t('transferNumber')} ${transfersNum}`,
      ...(transfersSum ? [`${t('transferPrice')} ${transfersSum}`] : []),
    ],
    state: stateOf(item),
  };
}

function stateOf({
  isTransfersIn,
  isRolledBack,
}: Pick<TransferListItem, 'isTransfersIn' | 'isRolledBack'>) {
  if (isRolledBack) return { text: t('rolledBack'), status: 'default' };
  return isTransfersIn
    ? { text: t('received'), status: 'success' }
    : { text: t('notReceived'), status: 'warning' };
}

const CHANGES = [EventTypes.SYNC_TRANSFERS, EventTypes.APPLY_GOODS_TO_MOVE_SUCCESS];

/** What the shop sent to others, and what is on its way here. */
export const TransfersTabScreen = observer(function TransfersTabScreen({
  navigation,
  route,
  title,
}: GoodsPageProps) {
  const { isIncoming, date, filter } = route.params ?? {};
  const { transfersOutHistoryStore, transfersInHistoryStore } = stores;
  const { transferOut, transferIn } = Features;

  const tab = (type: TransfersTypes, name: TextKey, store: TransfersHistoryStore): ShopBillTab => ({
    key: `transfersRecord${type}`,
    title: name,
    store,
    placeholder: 'searchShopBills',
    row: transferRow,
    open: (id) => navigation.navigate('TransfersDetailsScreen', { id, type }),
    cancel: (seen) => store.cancellationBill(seen),
    mayCancel: ({ enableCancellation }: TransferListItem) => enableCancellation,
  });

  const tabs: ShopBillTab[] = [];
  if (transfersOutHistoryStore && PermissionSvc.hasPermission(transferOut.query)) {
    tabs.push(tab(TransfersTypes.OUT, 'transfersOutStock', transfersOutHistoryStore));
  }
  if (transfersInHistoryStore && PermissionSvc.hasPermission(transferIn.query)) {
    tabs.push(tab(TransfersTypes.IN, 'transfersInStock', transfersInHistoryStore));
  }
  const add = () =>
    navigation.navigate('TransfersBillEditor', { successBackScreen: 'GoodsIndexScreen' });
  return (
    <ShopBillTabs
      title={title}
      tabs={tabs}
      firstTab={isIncoming ? tabs.length - 1 : 0}
      opening={isIncoming ? { date, filter } : undefined}
      navigation={navigation}
      changes={CHANGES}
      onAdd={PermissionSvc.hasPermission(transferOut.add) ? add : undefined}
    />
  );
});
