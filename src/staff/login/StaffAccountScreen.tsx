import { useState } from 'react';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { PagedList } from '../../components/list/PagedList';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { StaffAccountStore } from '../StaffAccountStore';

/** The accounts that somebody had and nobody has now. */
export function StaffAccountScreen(
  props: ScreenProps<{ selectHandler: (account: string) => void }>,
) {
  const { navigation, route } = props;
  const [store] = useState(() => new StaffAccountStore());

  function choose(account: string) {
    store.setSelectedAccount(account);
    route.params.selectHandler(account);
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseAccount')} />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <ListViewTextArrowCell
              arrowHidden
              title={item.account}
              tapHandler={() => choose(item.account)}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}
