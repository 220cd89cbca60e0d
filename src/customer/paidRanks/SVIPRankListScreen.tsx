import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { AppConfig } from '../../core/AppConfig';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { saveStep } from '../../core/saving/saveStep';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CardListPage } from '../cardLists/CardListPage';
import { CardListStore } from '../cardLists/CardListStore';
import { CardRow } from '../cardLists/CardRow';
import { ShapeButton } from '../cardLists/ShapeButton';
import { isOnSale, type PaidRank, paidRankApi, ranksInState, SVIPRankState } from './paidRankApi';
import { SVIPRankItemView } from './SVIPRankItemView';

const TABS = [
  [SVIPRankState.valid, 'rankOnSale'],
  [SVIPRankState.invalid, 'rankStopped'],
] as const;

const CHANGES = [EventTypes.SYNC_SVIP_RANK_LIST];

async function stop({ id, ver }: PaidRank) {
  if (!(await asyncConfirmAlert({ message: t('askStopOffer'), showCancelBtn: true }))) return;
  try {
    const send = (hashKey: string) => paidRankApi.stop({ jsonParam: { id, ver, hashKey } });
    await withLoading(() => saveStep(`paid rank ${id}`, 'stop', send));
    Toast.success(t('operateSuccess'));
  } catch (error) {
    showError(error);
  }
  EventBus.emit(EventTypes.SYNC_SVIP_RANK_LIST);
}

/** The ranks that customers can buy. */
export const SVIPRankListScreen = observer(function SVIPRankListScreen({
  navigation,
}: ScreenProps) {
  const [store] = useState(
    () => new CardListStore<PaidRank>(ranksInState, {}, SVIPRankState.valid),
  );
  const { vip, customer } = Features;
  const maySell = PermissionSvc.hasPermission(customer.chargeAdd);
  const mayEdit = PermissionSvc.hasPermission(vip.edit);

  const open = (screen: string, { id }: PaidRank) =>
    navigation.navigate(screen, { svipRankId: id });
  return (
    <CardListPage
      store={store}
      title={t('paidRanks')}
      tabs={TABS}
      action={
        mayEdit
          ? { title: t('add'), run: () => navigation.navigate('SVIPRankEditScreen') }
          : undefined
      }
      follows={CHANGES}
      helpDocId={AppConfig.paidRankDocId}
      renderItem={({ item }) => (
        <CardRow
          title={item.name}
          lines={[]}
          onPress={() => open('SVIPRankDetailsScreen', item)}
          buttons={
            <>
              {PermissionSvc.hasPermission(customer.query) ? (
                <ShapeButton
                  title={t('rankMembers')}
                  onPress={() => open('SVIPCustListScreen', item)}
                />
              ) : null}
              {mayEdit && isOnSale(item) ? (
                <ShapeButton title={t('stopSelling')} onPress={() => stop(item)} />
              ) : null}
              {maySell && isOnSale(item) ? (
                <ShapeButton
                  title={t('openPaidRank')}
                  onPress={() => open('SVIPOpenScreen', item)}
                />
              ) : null}
            </>
          }
        >
          <SVIPRankItemView rank={item} />
        </CardRow>
      )}
    >
      {PermissionSvc.hasPermission(customer.chargeCheck) ? (
        <View style={styles.links}>
          <FormEditorCell
            title={t('rankRecords')}
            onPress={() => navigation.navigate('SVIPRankOpenRecordScreen')}
          />
        </View>
      ) : null}
    </CardListPage>
  );
});

const styles = StyleSheet.create({
  links: { marginBottom: 10 },
});
