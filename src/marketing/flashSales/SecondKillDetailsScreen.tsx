import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { GuideBanner } from '../../components/guide/GuideBanner';
import { useReading } from '../../components/list/useReading';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActGroupFlag } from '../activities/ActivityApi';
import { FlashGoodsRow } from './FlashGoodsRow';
import { HeaderSumView } from './HeaderSumView';
import { SecondKillDetailsStore } from './SecondKillDetailsStore';
import { ShareModal } from './ShareModal';

const mayEdit = () => PermissionSvc.hasPermissionAndShowMessage(Features.timeLimitD.edit);

/** A flash sale with its figures; from here it is shared, changed and ended. */
export const SecondKillDetailsScreen = observer(function SecondKillDetailsScreen(
  props: ScreenProps<{ id: number }>,
) {
  const { navigation, route } = props;
  const { id } = route.params;
  const [store] = useState(() => new SecondKillDetailsStore(id));
  const { renew, unread } = useReading(() => store.load());
  const { sale, seen } = store;

  useEffect(() => EventBus.on(EventTypes.SECOND_KILL_UPDATE, renew), [renew]);

  async function share() {
    if (!sale) return;
    try {
      await withLoading(() => AppMarketConfig.loadVipShopUrl());
      ShareModal.show({ sale, address: AppMarketConfig.vipShopUrl });
    } catch (error) {
      showError(error);
    }
  }

  async function end() {
    if (!sale || !mayEdit()) return;
    const isRunning = sale.groupFlag === ActGroupFlag.inProgress;
    const message = t(isRunning ? 'endInProgress' : 'endBeforeStart');
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    try {
      await withLoading(() => store.end(seen));
      Toast.show(t('operateSuccess'));
      EventBus.emit(EventTypes.SECOND_KILL_UPDATE);
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('flashSale')}
        navigationRightItem={sale && !store.isOver && store.isMallOpen ? t('share') : undefined}
        onRightClickHandler={share}
      />
      {sale ? null : unread}
      {sale ? (
        <DuoContentSafeAreaView>
          <ScrollView>
            <GuideBanner title={t('flashSaleIsOnline')} />
            <HeaderSumView items={store.figures} />
            <FlashGoodsRow item={sale.goodsItem} execNum={sale.execNum} stockNum={sale.stockNum} />
            <View style={styles.gap} />
            <FormEditorCell
              {...{ readOnly: true, showSeparator: true, title: t('startTime') }}
              value={DateUtl.dateTimeText(sale.startDate)}
            />
            <FormEditorCell
              {...{ readOnly: true, showSeparator: true, title: t('endTime') }}
              value={DateUtl.dateTimeText(sale.endDate)}
            />
            <FormEditorCell
              {...{ readOnly: true, title: t('limitBuy') }}
              value={sale.limitFlag === '1' ? sale.limitNum : t('notLimitBuy')}
            />
          </ScrollView>
          {store.isOver ? null : (
            <View style={styles.buttons}>
              <ConfirmButton
                style={styles.button}
                isOutlined
                text={t('endActivity')}
                onPress={end}
              />
              <ConfirmButton
                style={styles.button}
                text={t('edit')}
                onPress={() => mayEdit() && navigation.navigate('SecondKillEditScreen', { id })}
              />
            </View>
          )}
        </DuoContentSafeAreaView>
      ) : null}
    </Page>
  );
});

const styles = StyleSheet.create({
  gap: { height: 10 },
  buttons: { flexDirection: 'row', gap: 12, padding: 16 },
  button: { flex: 1 },
});
