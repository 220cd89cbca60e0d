import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { SearchBar } from '../../components/filter/SearchBar';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { GuideBanner } from '../../components/guide/GuideBanner';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { StaffList } from './StaffList';
import type { StaffSelectStore } from './StaffSelectStore';

interface Params {
  selectHandler: (staffs: StaffItem[]) => void;
  /** Belongs to the bill, which may open this screen again. */
  store: StaffSelectStore;
  defaultStaffs?: StaffItem[];
}

/** Lets the user choose the salespeople who share a sale. */
export const StaffsMultipleScreen = observer(function StaffsMultipleScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { store, selectHandler, defaultStaffs = [] } = route.params;
  const { selectedStaff } = store;
  const styles = withPropsStyles(useTheme(), getStyles);
  const insets = useSafeAreaInsets();
  const load = () => store.loadStaffs().catch(showError);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen opens
  useEffect(() => {
    if (defaultStaffs.length) store.startWith(defaultStaffs);
    store.loadHistory();
    store.loadAverageTip();
    load();
  }, [store]);

  function confirm() {
    store.saveHistory().catch(() => undefined);
    selectHandler(selectedStaff.slice());
    navigation.goBack();
  }

  return (
    <Page style={{ paddingBottom: insets.bottom }}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('chooseNamed', { name: t('salesperson') })}
        enableBackToHome="ask"
      />
      {store.averageTip ? (
        <GuideBanner title={t('saleSplitEvenly')} onRead={() => store.saveAverageTip()} />
      ) : null}
      <SearchBar
        hint={t('searchByNameOrPhone')}
        value={store.searchToken}
        onChangeText={(text) => {
          store.setSearchToken(text);
          load();
        }}
      />
      {store.historyStaffDes ? (
        <View style={styles.history}>
          <Text style={styles.historyText} numberOfLines={1}>
            {t('lastTime', { names: store.historyStaffDes })}
          </Text>
          <Touchable hitSlop={12} accessibilityRole="button" onPress={() => store.useHistory()}>
            <Text style={styles.historyButton}>{t('chooseAgain')}</Text>
          </Touchable>
        </View>
      ) : null}
      <StaffList
        staffs={store.staffsList}
        keyword={store.searchToken}
        chosen={selectedStaff}
        onPress={(staff) => store.toggle(staff)}
      />
      <View style={styles.footer}>
        <Text style={styles.chosen} numberOfLines={1}>
          {store.staffDes}
        </Text>
        <ConfirmButton
          style={styles.confirm}
          text={t('confirmCount', { count: selectedStaff.length })}
          disabled={!selectedStaff.length}
          onClick={confirm}
        />
      </View>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const line = {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
  } as const;
  return StyleSheet.create({
    history: { ...line, paddingBottom: 12, backgroundColor: colors.qk_secondaryBackgroundColor },
    historyText: { ...text.note, flex: 1 },
    historyButton: { ...text.note, color: colors.qk_primaryColor },
    footer: {
      ...line,
      paddingVertical: 8,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    chosen: { ...text.body, flex: 1, color: colors.qk_primaryInfoColor },
    confirm: { minWidth: 120 },
  });
}
