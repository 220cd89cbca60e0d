/*
 * Shows a list of goods that can be filtered and ticked, and moves the ticked ones, or all that
 * the list finds, into the seasonal stock or back. One component serves both directions, and two
 * thin exports fix which one it is. A move goes in steps: the store works out what would go, the
 * user agrees to it, and that same result is sent. Opening the details of a style leaves its id
 * behind, so that its row can be fetched again when the page regains the focus.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { PagedList } from '../../components/list/PagedList';
import { TickedCount } from '../../components/list/TickedCount';
import { BillFooterBar } from '../../components/picker/BillFooterBar';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { GoodsRow } from '../../goods/GoodsRow';
import type { GoodsPageProps } from '../../goods/list/GoodsIndexScreen';
import { agreesToMove } from './agreesToMove';
import { WarehouseCell } from './WarehouseCell';
import { WarehouseStore, WarehouseType } from './WarehouseStore';

const MOVED_TABLES = [
  'dres_style',
  'dres_style_detail',
  'sc_org_supp',
  'dres_style_class',
  'sc_dict',
];

interface Props extends GoodsPageProps {
  type: WarehouseType;
}

/** Moves goods between the shop's stock and that of another season. */
const SeasonalWarehouseScreen = observer(function SeasonalWarehouseScreen(props: Props) {
  const { type, navigation, title } = props;
  // The store is made once, on the first render, and keeps the direction it got then.
  const [store] = useState(() => new WarehouseStore(type));
  // A ref, because noting the id needn't draw the page again. While it is undefined, a focus
  // fetches nothing.
  const lookedAt = useRef<number>(undefined);

  useEffect(
    () =>
      navigation.addListener('focus', () => {
        // The promise needs no catch for a failed request: `singleQuery` takes that as no row and
        // leaves the old one.
        if (lookedAt.current) store.singleQuery(lookedAt.current);
        lookedAt.current = undefined;
      }),
    [navigation, store],
  );

  function openGoods({ id, tenantSpuId }: GoodsRow) {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.query)) return;
    // Two different ids: the store finds its rows by `tenantSpuId`, while the details page is
    // given `id`.
    lookedAt.current = tenantSpuId;
    navigation.navigate('GoodsDetailsScreen', { type: 'check', goodsId: id });
  }

  async function move() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.modifyInv)) return;
    try {
      const next = await withLoading(() => store.nextMove());
      // A refusal ends here, when nothing but the preview has been asked of the server.
      if (!(await agreesToMove(type, next))) return;
      // Sends the very result that the user agreed to. Working it out again here could take along
      // goods that were never announced.
      await withLoading(() => store.transfer(next));
      // Neither awaited nor reported: the move is already done, and an error from here would look
      // as if it had failed.
      DbSyncSvc.execTasks(MOVED_TABLES, true).catch(() => undefined);
      AppAlert.alert(t('hint'), t('seasonWarehouseTip'), [
        ...(PermissionSvc.hasPermission(Features.homePage.goodsSum)
          ? [
              {
                text: t('stockChanges'),
                onPress: () => navigation.navigate('GoodsInvRecordScreen'),
              },
            ]
          : []),
        { text: t('understood') },
      ]);
    } catch (error) {
      // Also shows the refusal that `nextMove` throws when nothing is ticked and the list has no
      // goods.
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView>
        <ListFilters store={store} navigation={navigation} historyKey="goodsList" />
        <PagedList
          store={store}
          estimatedItemSize={92}
          ItemSeparatorComponent={undefined}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => (
            <WarehouseCell store={store} item={item} onQueryDetails={() => openGoods(item)} />
          )}
        />
        <BillFooterBar onConfirm={move}>
          <View style={styles.count}>
            <TickedCount
              ticked={store.ticked}
              renderItem={({ item }) => <WarehouseCell store={store} item={item} />}
            />
          </View>
        </BillFooterBar>
      </DuoContentSafeAreaView>
    </Page>
  );
});

export const SeasonalIn = (props: GoodsPageProps) => (
  <SeasonalWarehouseScreen {...props} type={WarehouseType.in} />
);

export const SeasonalOut = (props: GoodsPageProps) => (
  <SeasonalWarehouseScreen {...props} type={WarehouseType.out} />
);

const styles = StyleSheet.create({
  count: { paddingHorizontal: 16 },
});
