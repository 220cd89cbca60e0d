/*
 * Lists the banks of payeeBanks, narrowed by a search on their titles, and leads from a tapped
 * bank to the choice of its branch. The result travels back through callbacks: the branch screen
 * goes back and calls onSelect, which goes back from this screen too and hands bank and branch as
 * one ChosenBank to completeHandler.
 */
import { useState } from 'react';
import { FlatList } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { t } from '../../core/texts/i18n';
import { searchFor } from '../../core/texts/searchable';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BankBranch } from './payApplyApi';
import { isCiticBank, type PayeeBank, payeeBanks } from './payeeBanks';

export interface ChosenBank {
  name: string;
  /** Of the branch. */
  code: string;
  /**
   * Name of the branch, while name above is the title of the bank.
   */
  websiteName: string;
  isCitic: boolean;
}

/** Chooses the bank to which the money goes, and then its branch. */
export function BankSettingScreen({
  navigation,
  route,
}: ScreenProps<{ completeHandler: (bank: ChosenBank) => void }>) {
  const [search, setSearch] = useState('');
  const isFound = searchFor(search);
  // Derived again on each render, so the list follows the search text without a state of its own.
  const banks = payeeBanks.filter(({ title }) => isFound(title));

  const chooseBranch = (bank: PayeeBank) =>
    navigation.navigate('BankWebsiteSelectionScreen', {
      bankKey: bank.key,
      // The branch screen has already gone back when it calls this, so this goBack is for the bank
      // list. The completeHandler comes last, when both screens have been told to close.
      onSelect({ bankCode, name }: BankBranch) {
        navigation.goBack();
        route.params.completeHandler({
          name: bank.title,
          code: bankCode,
          websiteName: name,
          isCitic: isCiticBank(bank),
        });
      },
    });

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseBank')} />
      <DuoContentSafeAreaView>
        <SearchBar value={search} onChangeText={setSearch} />
        <FlatList
          data={banks}
          keyExtractor={({ key }) => key}
          keyboardShouldPersistTaps="handled"
          ItemSeparatorComponent={SeparatorLine}
          ListEmptyComponent={EmptyView}
          renderItem={({ item }) => (
            <ListViewTextArrowCell title={item.title} tapHandler={() => chooseBranch(item)} />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}
