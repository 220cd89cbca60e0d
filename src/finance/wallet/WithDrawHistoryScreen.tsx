import { useState } from 'react';
import { PagedList } from '../../components/list/PagedList';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { cardText } from './cardText';
import { PeriodBar } from './PeriodBar';
import { withDrawHistoryStore } from './WalletListStore';
import { WalletRow } from './WalletRow';
import { withdrawalState } from './withdrawalState';

/** What went from the wallet to the bank card. */
export function WithDrawHistoryScreen({ navigation }: ScreenProps) {
  const [store] = useState(withDrawHistoryStore);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('withdrawals')} />
      <DuoContentSafeAreaView>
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
    </Page>
  );
}
