/*
 * Draws what stands above the rows of the home list: the tab header and, on the ticket and diary
 * tabs, a search field. It keeps no state of its own. As an observer it renders again when the
 * store values it reads change, and what the user does goes back through the callbacks and the
 * setters of the shown tab's store. Typed text is handed to `onChange` as a function still to be
 * run, while submitting a search calls `onReload`.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { isDuoNavigatorCapableAtLaunch } from '../../duo/isDuoNavigatorCapableAtLaunch';
import { GetGoodsHeader } from './GetGoodsHeader';
import { type GetGoodsHomeStore, HomeTab } from './GetGoodsHomeStore';
import { TimeFrameBar } from './TimeFrameBar';

interface Props {
  store: GetGoodsHomeStore;
  onTab: (tab: number) => void;
  /** Does a change of what the shown list is asked by. */
  onChange: (change: () => void) => void;
  onReload: () => void;
}

/** The tabs and the search of the one that is shown. */
export const HomeListHead = observer(function HomeListHead(props: Props) {
  const { store, onTab, onChange, onReload } = props;
  const { colors } = useTheme();
  const { tab, tickets, diary } = store;
  // A set token keeps the field in place even when there are no rows; otherwise a search without
  // hits could take away the very field needed to clear it. With neither rows nor token the field
  // is left out.
  const canSearchDiary = diary.rowsByKey.size > 0 || Boolean(diary.searchToken);

  return (
    <View style={{ backgroundColor: colors.qk_secondaryBackgroundColor }}>
      <GetGoodsHeader
        adaptiveToPane={isDuoNavigatorCapableAtLaunch}
        selectedIndex={tab}
        tabs={[t('ticket'), t('diary'), t('upstream')]}
        onPress={({ index }) => onTab(index)}
      />
      {tab === HomeTab.ticket ? (
        <View style={styles.search}>
          <SearchBar
            style={styles.field}
            hint={t('pleaseInputETicketRemark')}
            placeholderTextColor={colors.qk_quaternaryInfoColor}
            value={tickets.searchToken}
            onChangeText={(text) => onChange(() => tickets.setSearchToken(text))}
            onSubmitSearch={onReload}
          />
          <TimeFrameBar
            range={tickets.filterParams}
            onChange={(range) => {
              // The range goes into the store first, since the ticket store builds its request
              // parameters from it; reloading before that could ask for the former days.
              tickets.setFilter(range);
              onReload();
            }}
          />
        </View>
      ) : null}
      {tab === HomeTab.diary && canSearchDiary ? (
        <SearchBar
          hint={t('pleaseInputUpstreamName')}
          placeholderTextColor={colors.qk_quaternaryInfoColor}
          value={diary.searchToken}
          onChangeText={(text) => onChange(() => diary.setSearchToken(text))}
          onSubmitSearch={onReload}
        />
      ) : null}
    </View>
  );
});

const styles = StyleSheet.create({
  search: { flexDirection: 'row', alignItems: 'center' },
  field: { flex: 1 },
});
