import { observer } from 'mobx-react-lite';
import { ActivityIndicator, StatusBar, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { SearchBar } from '../../components/filter/SearchBar';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { jumpToScan } from '../../components/scan/jumpToScan';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { HEADER_HEIGHT } from '../../duo/NavigationHeader';
import { navigationRef } from '../../navigation/navigationRef';
import { useGlobalSearchStore } from './GlobalSearchContext';

interface Props {
  isSearching: boolean;
  onSearch: (text: string) => void;
}

const hitSlop = { top: 10, bottom: 10, left: 10, right: 10 };

/** The search field, with the way back and a scanner beside it. */
export function SearchHeader({ isSearching, onSearch }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);

  const scan = () =>
    jumpToScan({
      params: {
        didReceivedData(code, done) {
          done(false);
          onSearch(code);
        },
      },
    });

  return (
    <SafeAreaView edges={['top']} style={styles.header}>
      <StatusBar barStyle={theme.isDark ? 'light-content' : 'dark-content'} />
      <View style={styles.row}>
        <Touchable
          style={styles.back}
          hitSlop={hitSlop}
          role="button"
          aria-label={t('back')}
          onPress={() => navigationRef.goBack()}
        >
          <IconFont name="ic_back" size={20} color={theme.colors.qk_primaryInfoColor} />
        </Touchable>
        <SearchField onSearch={onSearch} />
        {isSearching ? (
          <ActivityIndicator style={styles.action} color={theme.colors.qk_tertiaryInfoColor} />
        ) : (
          <Touchable
            style={styles.action}
            hitSlop={hitSlop}
            role="button"
            aria-label={t('scan')}
            onPress={scan}
          >
            <IconFont name="ic_scan" size={20} color={theme.colors.qk_primaryInfoColor} />
          </Touchable>
        )}
      </View>
    </SafeAreaView>
  );
}

/** By itself, since it is drawn anew with each letter. */
const SearchField = observer(function SearchField({ onSearch }: Pick<Props, 'onSearch'>) {
  const store = useGlobalSearchStore();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <SearchBar
      style={styles.bar}
      contentContainerStyle={styles.box}
      inputStyle={styles.input}
      hint={t('globalSearchHint')}
      value={store.searchToken}
      autoFocus
      onChangeText={onSearch}
      onSubmitSearch={() => store.saveHistory()}
    />
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    header: { backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      height: HEADER_HEIGHT,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 20,
    },
    back: { paddingRight: 10 },
    bar: { flex: 1, paddingHorizontal: 0, paddingVertical: 0 },
    box: { height: 30, borderRadius: 15, paddingHorizontal: 15, gap: 5 },
    input: { height: 30, fontSize: ScreenScale.fontSize(13) },
    action: { width: 20, marginLeft: 14 },
  });
}
