import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { BillType } from '../../bill/BillType';
import { FilterBar } from '../../components/filter/FilterBar';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { useReading } from '../../components/list/useReading';
import { useRenewal } from '../../components/list/useRenewal';
import { TipModal } from '../../components/popup/TipModal';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FittingText } from '../../platform/FittingText';
import { CustomerActions } from '../file/CustomerActions';
import { HeldDeposits } from '../file/HeldDeposits';
import { showBreakdown } from '../file/showBreakdown';
import { AskedCodes } from '../memberCard/AskedCodes';
import { TargetType } from '../TargetType';
import { usesTimesCards } from '../timesCards/usesTimesCards';
import { CustomerStatisticalHeader } from './CustomerStatisticalHeader';
import { CustomerStatisticalStore, type DashboardItemModal } from './CustomerStatisticalStore';

interface Props {
  compId: number;
  navigation: ScreenProps['navigation'];
  /** To read: the record isn't changed. What is done for him asks its own right. */
  disabledEdit?: boolean;
}

const COUPON_VOIDED = 'REFRESH_CUST_STAT';

/** One customer in figures, and what is done for him. */
export const CustomerStatisticalScreen = observer(function CustomerStatisticalScreen(props: Props) {
  const { compId, navigation, disabledEdit } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const [store] = useState(() => new CustomerStatisticalStore(compId));
  const { file } = store;

  const { read, unread } = useReading(() => store.load());

  const renewAll = useRenewal(() => store.load());
  const renew = useRenewal(() => store.loadCustStat());

  useEffect(() => {
    EventBus.on(COUPON_VOIDED, file.loadCustCouponsAndTimesCard);
    EventBus.on(EventTypes.SYNC_SALE, renew);
    EventBus.on(EventTypes.CUSTOMER_AVATAR_CHANGED, renewAll);
    const stop = file.addObs();
    return () => {
      EventBus.off(COUPON_VOIDED, file.loadCustCouponsAndTimesCard);
      EventBus.off(EventTypes.SYNC_SALE, renew);
      EventBus.off(EventTypes.CUSTOMER_AVATAR_CHANGED, renewAll);
      stop();
    };
  }, [file, renew, renewAll]);

  function explain({ title, ext, tips }: DashboardItemModal) {
    if (ext) showBreakdown(title, ext);
    else if (tips) TipModal.show({ title, contentText: tips });
  }

  if (!file.custItem) {
    return <Page>{unread}</Page>;
  }
  const { userCust } = file.custItem;
  const party = { id: compId, name: userCust.userName };
  const open = (name: string, params: object) => () => navigation.push(name, params);
  const { statistical, balanceNote } = Features.customer;
  const may = (right: string) => PermissionSvc.hasPermission(right);
  const links: [
    isShown: boolean,
    icon: IconName,
    title: string,
    run: () => void,
    value?: string,
  ][] = [
    [
      !disabledEdit,
      'buy_record',
      t('purchaseRecords2'),
      open('BillHistoryScreen', { billType: BillType.SALE, dwxxId: compId }),
    ],
    [
      may(statistical),
      'customer_portrait',
      t('customerProfile'),
      open('CustomerProfileForSaasScreen', { custId: compId }),
    ],
    [
      may(balanceNote),
      'statements',
      t('balanceNote'),
      open('BalanceNoteScreen', { targetType: TargetType.customer, dwxxData: party }),
    ],
    [
      store.showCoupons,
      'zengzhiyingyong-xianshizhekou',
      t('coupons'),
      open('CustomerCouponsScreen', { custId: compId }),
      store.coupsNumStr,
    ],
    [
      usesTimesCards(),
      'zengzhiyingyong-xianshizhekou',
      t('timesCard'),
      open('CusomerTimesCardScreen', { compId, custBaseInfo: userCust }),
      store.timesCardReceiveNumStr,
    ],
  ];

  return (
    <Page>
      <ScrollView>
        <CustomerStatisticalHeader file={file} navigation={navigation} isReadOnly={disabledEdit} />
        <HeldDeposits figures={file.custBSItem} />
        <AskedCodes custId={compId} />
        {store.filterBarModels.length ? (
          <FilterBar
            items={store.filterBarModels}
            navigation={navigation}
            onUpdateFilterParam={read}
          />
        ) : null}
        {store.customerStatData ? (
          <View style={styles.grid}>
            {store.dashboardDataSource.map((item) => (
              <Touchable
                key={item.key}
                style={styles.tile}
                accessibilityRole="button"
                disabled={!item.ext && !item.tips}
                onPress={() => explain(item)}
              >
                <FittingText style={styles.figure}>{item.value}</FittingText>
                <Text style={styles.below}>{item.title}</Text>
              </Touchable>
            ))}
          </View>
        ) : (
          unread
        )}
        {links.map(([isShown, icon, title, run, value]) =>
          isShown ? (
            <Touchable key={title} style={styles.link} accessibilityRole="button" onPress={run}>
              <IconFont name={icon} size={20} color={theme.colors.qk_quaternaryInfoColor} />
              <Text style={styles.linkTitle}>{title}</Text>
              <Text style={styles.note}>{value}</Text>
              <IconFont name="ic_arrow_10" size={13} color={theme.colors.qk_quaternaryInfoColor} />
            </Touchable>
          ) : null,
        )}
      </ScrollView>
      <CustomerActions
        custId={compId}
        name={userCust.userName}
        navigation={navigation}
        onPaid={file.loadCustScoreAndBalance}
      />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    grid: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      marginVertical: 10,
      paddingVertical: 6,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    tile: { width: '33.3%', alignItems: 'center', gap: 6, paddingVertical: 12 },
    figure: text.amount,
    link: {
      height: 55,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    linkTitle: { ...text.body, flex: 1 },
    below: { ...text.note, textAlign: 'center' },
    note: text.note,
  });
}
