import { observer } from 'mobx-react-lite';
import { t } from '../../../core/texts/i18n';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { HistoryPage } from '../HistoryPage';
import { LineDetailPopup } from './LineDetailPopup';
import { LineHistoryCell } from './LineHistoryCell';
import type { LineHistoryStore } from './LineHistoryStore';

interface Props {
  store: LineHistoryStore;
  navigation: ScreenProps['navigation'];
}

// A style's code may look like the number of a bill.
const AUTO_TYPES = ['customer', 'tenantSpu', 'billNo'] as const;
const PURCHASE_AUTO_TYPES = ['provider', 'tenantSpu', 'billNo'] as const;

/** The lines of all bills; a tap tells everything about one. */
export const LineHistoryFragment = observer(function LineHistoryFragment(props: Props) {
  const { store, navigation } = props;

  return (
    <HistoryPage
      store={store}
      navigation={navigation}
      placeholder={t('searchLines')}
      searchHistoryKey={`${store.partyTitle}Lines`}
      autoTypes={store.partyTitle === 'customer' ? AUTO_TYPES : PURCHASE_AUTO_TYPES}
      estimatedItemSize={106}
      renderItem={({ item }) => (
        <LineHistoryCell
          line={item}
          onPress={() => LineDetailPopup.show(store.detailDataSource(item.key))}
        />
      )}
    />
  );
});
