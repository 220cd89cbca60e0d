import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { cardText } from './cardText';
import { PeriodBar } from './PeriodBar';
import { withDrawHistoryStore } from './WalletListStore';
import { WalletRow } from './WalletRow';
import { withdrawalState } from './withdrawalState';

/** What went from the wallet to the bank card. */
export function WithDrawHistoryScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(withDrawHistoryStore);
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('withdrawals')} />
      <DuoContentSafeAreaView style={styles.page}>
        <PeriodBar store={store} />
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <WalletRow
              title={cardText(item)}
              time={item.createdDate}
              money={moneyText(item.money)}
              state={t(withdrawalState(item.state))}
              onPress={() => navigation.navigate('WithDrawDetailScreen', item)}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
