import { useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { useStandsBesideBill } from '../../duo/DuoBillSceneBridges';
import { leaveCodesToBill } from '../../platform/codeFreeFields';
import { numberKeyboard } from '../../platform/numberKeyboard';
import { useReopenedSearch } from './useReopenedSearch';

interface Props {
  /** Each kind of bill keeps its own searches. */
  historyKey: string;
  defaultValue?: string;
  onTextChange: (text: string) => void;
}

const isOn = (key: 'AUTO_FOCUS_WHERE_SEARCH_GOODS' | 'USE_NUMERIC_WHERE_SEARCH_GOODS') =>
  Number(LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys[key])) === 2;

/** The search field in the header of the picker. */
export function DuoGoodsSelectionSearchTitle(props: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { searchGoodsWithBarcode } = stores.commonStore;
  // Beside its bill the picker has no back arrow, and takes no focus: what is scanned is for the bill.
  const hasArrow = !useStandsBesideBill(useNavigation());
  const search = useReopenedSearch();
  return (
    <View style={[styles.place, !hasArrow && styles.wide]}>
      <SearchView
        style={styles.field}
        contentContainerStyle={styles.text}
        {...props}
        autoFocus={hasArrow && !props.defaultValue && isOn('AUTO_FOCUS_WHERE_SEARCH_GOODS')}
        inputRef={(field) => {
          search.current = field;
          if (!searchGoodsWithBarcode) leaveCodesToBill(field);
        }}
        hint={t(searchGoodsWithBarcode ? 'goodsSearchWidthBarcodeHint' : 'goodsSearchHint')}
        showScan={searchGoodsWithBarcode}
        focusClearContent
        keyboardType={isOn('USE_NUMERIC_WHERE_SEARCH_GOODS') ? numberKeyboard : 'default'}
        throttleTime={200}
      />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    place: { flex: 1, marginHorizontal: 8 },
    wide: { marginLeft: 16 },
    field: {
      height: 32,
      borderRadius: 16,
      paddingHorizontal: 0,
      paddingVertical: 0,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    text: { height: 32, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
