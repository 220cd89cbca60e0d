import { observer } from 'mobx-react-lite';
import { RefreshableList } from '../../components/list/RefreshableList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Account } from '../accountApi';
import { AccountRow } from './AccountRow';
import { isFilledByHand } from './accountKinds';

interface Params {
  selectedHandler: (account: Account) => void;
  /** Leaves out the accounts that online payments and the mall fill. */
  isByHand?: boolean;
}

/** One of the shop's accounts is chosen for the page before. */
export const AccountChooseScreen = observer(function AccountChooseScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { selectedHandler, isByHand } = route.params;
  const { availableAccounts } = stores.accountsStore;
  const { list } = useReading(() => stores.accountsStore.refresh());

  function choose(account: Account) {
    selectedHandler(account);
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('account')} enableBackToHome="ask" />
      <DuoContentSafeAreaView>
        <RefreshableList
          data={isByHand ? availableAccounts.filter(isFilledByHand) : availableAccounts}
          estimatedItemSize={56}
          keyExtractor={({ id }: Account) => String(id)}
          ItemSeparatorComponent={SeparatorLine}
          {...list}
          renderItem={({ item }: { item: Account }) => (
            <AccountRow account={item} onPress={() => choose(item)} />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
