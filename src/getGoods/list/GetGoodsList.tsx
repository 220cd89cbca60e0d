/*
 * Shows a searchable list of got goods in sections by day, with a range of days to choose.
 * Everything shown comes from the store passed in, and the component observes it. Typing only
 * changes the token, whereas submitting it or choosing a range reloads. Besides that, a saved
 * electronic ticket announced on the event bus renews the shown rows. A press on a row leads to
 * its bill through `openBill`.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { DayHeader } from '../../components/list/DayHeader';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { TimeFrameBar } from '../home/TimeFrameBar';
import { BillOfSupplierRow } from './BillOfSupplierRow';
import type { GetGoodsStore, GotRow } from './GetGoodsStore';
import { openBill } from './openBill';
import { PhotographedTicketRow } from './PhotographedTicketRow';

interface Props {
  store: GetGoodsStore;
  navigation: ScreenProps['navigation'];
}

/** What the shop got, by day; a search waits until it is submitted. */
export const GetGoodsList = observer(function GetGoodsList({ store, navigation }: Props) {
  const reload = () => store.reload().catch(showError);

  // What `EventBus.on` returns becomes the effect's cleanup, so the subscription ends when the
  // list goes away or gets another store. Without it, old listeners would go on reloading stores
  // that nobody looks at.
  useEffect(() => {
    // A failure of this renewal stays silent, as the user didn't ask for it; `reload`, which
    // answers the user's own action, reports its errors through `showError`.
    const renew = () => store.reloadShown().catch(() => undefined);
    return EventBus.on(EventTypes.ELECTRONIC_TICKET_SAVED, renew);
  }, [store]);

  return (
    <View style={styles.fill}>
      <View style={styles.top}>
        <SearchBar
          style={styles.fill}
          historyKey="GetGoodsScreen"
          hint={t('pleaseInputOrderNameRemark')}
          value={store.searchToken}
          onChangeText={(text) => store.setSearchToken(text)}
          onSubmitSearch={reload}
        />
        <TimeFrameBar
          range={store.filterParams}
          onChange={(range) => {
            // The filter must be set before the reload starts, so that the request can be made
            // with the new days.
            store.setFilter(range);
            reload();
          }}
        />
      </View>
      <View style={styles.fill}>
        <PagedList
          store={store}
          sections={store.days}
          emptyText={stores.commonStore.unreached.partners}
          contentContainerStyle={styles.list}
          ItemSeparatorComponent={Line}
          renderSectionHeader={({ section }) => (
            <DayHeader day={section.key} sum={t('billsOfDay', { count: section.data.length })} />
          )}
          renderItem={({ item }) => {
            // The cast checks nothing at run time. It holds because `sections` is given
            // `store.days`, from which `GotRow` is derived; passing other sections would break it
            // unnoticed.
            const row = item as unknown as GotRow;
            // Both kinds stand mixed within a day, so the choice is made for each row. Both
            // components must go on accepting the same `item` and `onPress`. `showsPhoto` isn't
            // passed, so photographed tickets appear here with a sign in place of the picture.
            const Row = row.isPhoto ? PhotographedTicketRow : BillOfSupplierRow;
            return <Row item={row} onPress={() => openBill(navigation, row)} />;
          }}
        />
      </View>
    </View>
  );
});

/** No longer than the cards that it parts. */
const Line = () => (
  <View style={styles.line}>
    <SeparatorLine />
  </View>
);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  top: { flexDirection: 'row', alignItems: 'center' },
  list: { paddingBottom: 24 },
  line: { marginHorizontal: 12 },
});
