import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { FittingText } from '../../platform/FittingText';
import { PeriodBar } from './PeriodBar';
import { useComingPayments } from './useComingPayments';
import { walletBillStore } from './WalletListStore';
import { WalletRow } from './WalletRow';
import type { WalletMove } from './walletApi';

const TITLES: Record<WalletMove['type'], TextKey> = {
  income: 'walletIncome',
  refund: 'walletRefund',
  withdrawal: 'withdraw',
  topUp: 'walletTopUp',
};

/** All that came to the wallet and left it. */
export const WalletBillScreen = observer(function WalletBillScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(walletBillStore);
  useComingPayments(() => store.reloadShown());
  const { income = 0, outgo = 0 } = store.sumInfo;
  const sum = (title: TextKey, money: number) => (
    <View style={styles.sum}>
      <Text style={styles.caption}>{t(title)}</Text>
      <FittingText style={styles.figure}>
        {store.isUnknown ? UNKNOWN_SUM : moneyText(money)}
      </FittingText>
    </View>
  );
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('walletMoves')} />
      <DuoContentSafeAreaView>
        <View style={styles.head}>
          {sum('walletIn', income)}
          {sum('walletOut', outgo)}
        </View>
        <PeriodBar store={store} />
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <WalletRow
              title={t(TITLES[item.type])}
              time={item.time}
              money={`${item.money > 0 ? '+' : ''}${moneyText(item.money)}`}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    head: {
      flexDirection: 'row',
      padding: 20,
      gap: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sum: { flex: 1, gap: 4 },
    caption: text.note,
    figure: text.figure,
  });
}
