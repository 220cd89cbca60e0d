import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { Tick } from '../../../components/icons/Tick';
import { PagedList } from '../../../components/list/PagedList';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { SettledBills } from '../../editor/SettledBills';
import {
  type OpenBill,
  type VerifyBillListParams,
  VerifyBillListStore,
} from './VerifyBillListStore';

interface Params extends VerifyBillListParams {
  onSelected: (chosen: SettledBills) => void;
}

const balanceOf = (balance: number) =>
  `${t(balance < 0 ? 'owe' : 'surplus')} ${moneyText(Math.abs(balance))}`;

/** Chooses the earlier bills of a customer that a sale settles. */
export const VerifyBillListScreen = observer(function VerifyBillListScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [store] = useState(() => new VerifyBillListStore(route.params));

  async function confirm() {
    try {
      // Without the list, what was chosen before would count as given up.
      if (store.isUnknown) await withLoading(() => store.reload());
      // Whoever went back meanwhile may be at another bill.
      if (!navigation.isFocused()) return;
      navigation.goBack();
      // Another page may open with them.
      route.params.onSelected(store.finish());
    } catch (error) {
      if (navigation.isFocused()) showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseBillsToSettle')} />
      <View style={styles.list}>
        <PagedList
          store={store}
          extraData={store.selectedBill.size}
          estimatedItemSize={64}
          footerNoMoreDataText=""
          renderItem={({ item }) => <BillRow store={store} bill={item} />}
        />
      </View>
      <View style={[styles.bar, { paddingBottom: bottom + 8 }]}>
        <TouchableOpacity
          style={styles.all}
          accessibilityRole="checkbox"
          aria-checked={store.isAllSelected}
          onPress={() => withLoading(() => store.toggleAll()).catch(showError)}
        >
          <Check isChecked={store.isAllSelected} />
          <Text style={styles.allText}>{t('selectAll')}</Text>
        </TouchableOpacity>
        <Text style={styles.sum} numberOfLines={1}>
          {store.selectedBill.size ? balanceOf(store.balance) : ''}
        </Text>
        <ConfirmButton style={styles.confirm} text={t('confirm')} onPress={confirm} />
      </View>
    </Page>
  );
});

const BillRow = observer(function BillRow(props: { store: VerifyBillListStore; bill: OpenBill }) {
  const { store, bill } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isChecked = store.selectedBill.has(String(bill.id));
  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole="checkbox"
      aria-checked={isChecked}
      onPress={() => store.toggle(bill)}
    >
      <Check isChecked={isChecked} />
      <View style={styles.texts}>
        <Text style={styles.billNo}>{bill.billNo}</Text>
        <Text style={styles.detail}>{DateUtl.dateText(bill.proDate)}</Text>
      </View>
      <Text style={[styles.money, bill.balance >= 0 && styles.credit]}>
        {balanceOf(bill.balance)}
      </Text>
    </TouchableOpacity>
  );
});

function Check({ isChecked }: { isChecked: boolean }) {
  return <Tick isOn={isChecked} />;
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const { value, label, note, amount } = texts(theme);
  return StyleSheet.create({
    list: { flex: 1 },
    row: {
      minHeight: 64,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 14,
      paddingHorizontal: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    billNo: value,
    detail: note,
    money: { ...amount, fontWeight: '600', color: colors.qk_primaryInfoColor },
    credit: { color: colors.qk_greenColor },
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 14,
      paddingTop: 8,
      paddingHorizontal: 20,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    all: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    allText: label,
    sum: {
      ...amount,
      flex: 1,
      textAlign: 'right',
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
    confirm: { width: 120 },
  });
}
