import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import type { ListParams } from '../../components/list/ListBaseStore';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { stores } from '../../core/stores';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import type { BillHistoryCoreStore } from './BillHistoryCoreStore';
import { BillHistoryFragment, type HistoryOpening } from './BillHistoryFragment';
import { getBillHistoryContentKey } from './getBillHistoryContentKey';
import { LineHistoryFragment } from './lines/LineHistoryFragment';

interface Params extends HistoryOpening {
  /** The lists of sales or of purchases. */
  store?: BillHistoryCoreStore;
  /** Says the same where the opener has no store at hand. */
  billType?: BillType;
  /** Which list is to open first, by its kind or its place. */
  tabKey?: BillSubType;
  tabIdx?: number;
  /** Conditions for the list, such as failed payments only. */
  filter?: ListParams;
  /** The same for one customer's buy records. */
  filters?: ListParams;
  /** The customer whose bills are listed. */
  dwxxId?: number;
}

/** What was sold or bought: its bills and their lines. */
export const BillHistoryScreen = observer(function BillHistoryScreen(props: ScreenProps<Params>) {
  const { store, billType } = props.route.params ?? {};
  const standard =
    billType === BillType.SALE ? stores.saleBillHistoryStore : stores.purchaseHistoryStore;
  const container = store ?? standard;
  if (!container) return null;
  return <BillHistory key={getBillHistoryContentKey(container)} {...props} container={container} />;
});

interface Props extends ScreenProps<Params> {
  container: BillHistoryCoreStore;
}

const BillHistory = observer(function BillHistory({ container, navigation, route }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { tabKey, tabIdx = 0, filter, filters, dwxxId, ...opening } = route.params ?? {};
  const { titleItems } = container;
  const [current, setCurrent] = useState(() => {
    const byKey = titleItems.findIndex(({ key }) => key === tabKey);
    const index = tabKey ? byKey : tabIdx;
    return Math.min(Math.max(index, 0), titleItems.length - 1);
  });
  const { key, title } = titleItems[current];
  const isPurchase = container.billType === BillType.PURCHASE;
  const isPicker = Boolean(opening.backHandler);

  useEffect(() => {
    if (!isPurchase) return;
    const showOrders = () => {
      const orders = titleItems.findIndex((item) => item.key === BillSubType.PURCHASE_ORDER);
      if (orders >= 0) setCurrent(orders);
    };
    EventBus.on(EventTypes.SCAN_PURCHASE_ORDER_SCUCESS, showOrders);
    return () => EventBus.off(EventTypes.SCAN_PURCHASE_ORDER_SCUCESS, showOrders);
  }, [isPurchase, titleItems]);

  const openMenu = () =>
    navigation.navigate('MenuScreen', {
      options: titleItems.map((item) => t(item.title)),
      currSelected: current,
      onSelect: setCurrent,
    });

  function add() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.purchase.add)) return;
    navigation.navigate('PurchaseBillEditor');
  }

  const given = {
    ...opening,
    passedFilterParam: {
      ...(dwxxId && { compId: dwxxId }),
      ...filter,
      ...filters,
      ...opening.passedFilterParam,
    },
  };
  const lines =
    key === BillSubType.SALE_DETAILS
      ? stores.saleDetailHistoryStore
      : key === BillSubType.PURCHASE_DETAILS && stores.purchaseDetailsHistoryStore;

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={
          isPicker ? (
            t(title)
          ) : (
            <Touchable
              style={styles.title}
              hitSlop={10}
              accessibilityRole="button"
              onPress={openMenu}
            >
              <Text style={styles.titleText}>{t(title)}</Text>
              <IconFont name="ic_arrow_10_down" size={12} color={colors.qk_secondaryInfoColor} />
            </Touchable>
          )
        }
        navigationRightItem={
          isPurchase && !isPicker ? (
            <IconFont name="shouye-xinzeng" size={20} color={colors.qk_primaryInfoColor} />
          ) : undefined
        }
        onRightClickHandler={add}
      />
      {lines ? (
        <LineHistoryFragment key={key} store={lines} navigation={navigation} opening={given} />
      ) : (
        <BillHistoryFragment
          key={key}
          store={container}
          billSubType={key}
          navigation={navigation}
          opening={given}
        />
      )}
    </View>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: theme.colors.qk_primaryBackgroundColor },
    title: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    titleText: texts(theme).title,
  });
}
