import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import type { ChainTransfersHistoryStore } from '../../bill/history/transfers/ChainTransfersHistoryStore';
import type {
  MoveGoodsHistoryStore,
  RequisitionListItem,
} from '../../bill/history/transfers/MoveGoodsHistoryStore';
import { MoveGoodsTypes } from '../../bill/history/transfers/MoveGoodsHistoryStore';
import { TransfersTypes } from '../../bill/history/transfers/TransfersTypes';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ShopBillRow } from './ShopBillCard';
import { type ShopBillTab, ShopBillTabs } from './ShopBillTabs';
import { transferRow } from './TransfersTabScreen';

const { transferIn, transferOut, apply } = Features;

/** What the title menu switches between. */
const MODES: { title: TextKey; right: string }[] = [
  { title: 'chainTransfer', right: transferIn.chainTransferTab },
  { title: 'demandedTransfers', right: transferIn.chainAskGoodsTab },
];

const DEMANDS = 1;

const CHANGES = [EventTypes.CHAIN_TRANSFER_SUCCESS, EventTypes.APPLY_GOODS_TO_MOVE_SUCCESS];

function demandRow(item: RequisitionListItem): ShopBillRow {
  const own = stores.userStore.user?.shopName ?? '';
  const isOwn = item.moveGoodsType === MoveGoodsTypes.APPLY;
  const { askNum, actualTotalMoveNum, askStatus, targetShopName } = item;
  return {
    ...item,
    from: isOwn ? targetShopName : own,
    to: isOwn ? own : targetShopName,
    figures: [
      `${t('quantityDemanded')} ${askNum}`,
      ...(actualTotalMoveNum === undefined ? [] : [`${t('transferNum')} ${actualTotalMoveNum}`]),
    ],
    state: { text: askStatus, status: actualTotalMoveNum === undefined ? 'info' : 'orange' },
  };
}

interface Params {
  topModeIndex?: number;
  /** Begins with what others have sent, or want. */
  isIncoming?: boolean;
}

/** Goods that move between the businesses of a chain, and what they ask each other for. */
export const ChainTransfersTabScreen = observer(function ChainTransfersTabScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const modes = MODES.flatMap(({ right }, mode) =>
    PermissionSvc.hasPermission(right) ? mode : [],
  );
  const { topModeIndex: asked, isIncoming = false } = route.params ?? {};
  const [{ mode, ofOthers }, setShown] = useState({
    mode: asked ?? modes[0] ?? 0,
    ofOthers: isIncoming,
  });
  const setMode = (chosen: number) => setShown({ mode: chosen, ofOthers: false });

  // Who comes back from an answered demand sees the demands, once.
  useEffect(() => {
    if (asked === undefined) return;
    setShown({ mode: asked, ofOthers: isIncoming });
    navigation.setParams({ topModeIndex: undefined, isIncoming: undefined });
  }, [asked, isIncoming, navigation]);

  const openMenu = () =>
    navigation.navigate('MenuScreen', {
      options: modes.map((one) => t(MODES[one].title)),
      currSelected: Math.max(0, modes.indexOf(mode)),
      onSelect: (index: number) => setMode(modes[index]),
    });

  const transfers = (
    type: TransfersTypes,
    title: TextKey,
    store?: ChainTransfersHistoryStore,
  ): ShopBillTab[] =>
    store
      ? [
          {
            key: `chainTransfers${type}`,
            title,
            store,
            placeholder: 'searchShopBills',
            row: transferRow,
            open: (id) => navigation.navigate('ChainTransfersDetailsScreen', { id, type }),
          },
        ]
      : [];
  const demands = (
    type: MoveGoodsTypes,
    title: TextKey,
    store?: MoveGoodsHistoryStore,
  ): ShopBillTab[] =>
    store
      ? [
          {
            key: `moveGoods${type}`,
            title,
            store,
            placeholder: 'searchShopBills',
            row: demandRow,
            open: (id) => {
              const { chainUnitId } = store.rowsByKey.get(id) ?? {};
              const params = { id, type, isMoveGoods: true, chainUnitId };
              navigation.navigate('ChainTransfersDetailsScreen', params);
            },
          },
        ]
      : [];

  const isDemands = mode === DEMANDS;
  const tabs = isDemands
    ? [
        ...demands(MoveGoodsTypes.APPLY, 'demandRequisition', stores.moveGoodsApplyHistoryStore),
        ...demands(
          MoveGoodsTypes.TRANSFER,
          'demandedTransfers',
          stores.moveGoodsTransferHistoryStore,
        ),
      ]
    : [
        ...transfers(TransfersTypes.OUT, 'transfersOutStock', stores.chainTransfersOutHistoryStore),
        ...transfers(TransfersTypes.IN, 'transfersInStock', stores.chainTransfersInHistoryStore),
      ];
  const mayAdd = PermissionSvc.hasPermission(isDemands ? apply.add : transferOut.add);
  const add = () =>
    navigation.navigate('TransfersBillEditor', {
      isChainTransfer: true,
      isMoveGoods: isDemands,
      successBackScreen: 'ChainTransfersTabScreen',
    });
  const title = t(MODES[mode].title);
  const isOnlyReceiving =
    PermissionSvc.hasPermission(transferIn.query) &&
    !PermissionSvc.hasPermission(transferOut.query);
  return (
    <ShopBillTabs
      key={`${mode} ${ofOthers}`}
      title={
        modes.length > 1 ? (
          <Touchable role="button" style={styles.title} hitSlop={10} onPress={openMenu}>
            <Text style={styles.titleText}>{title}</Text>
            <IconFont name="ic_arrow_10_down" size={12} color={styles.titleText.color} />
          </Touchable>
        ) : (
          title
        )
      }
      tabs={tabs}
      firstTab={ofOthers || isOnlyReceiving ? 1 : 0}
      navigation={navigation}
      changes={CHANGES}
      onAdd={mayAdd ? add : undefined}
    />
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    title: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    titleText: { ...texts(theme).title, color: theme.colors.qk_primaryInfoColor },
  });
}
