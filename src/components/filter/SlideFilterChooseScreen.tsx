import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { DebouncedTouchable } from '../form/DebouncedTouchable';
import { FormFooter } from '../form/FormFooter';
import { Tick } from '../icons/Tick';
import { PagedList } from '../list/PagedList';
import { SeparatorLine } from '../list/SeparatorLine';
import { AssetImages } from '../picture/AssetImages';
import { showError } from '../popup/showError';
import { Toast } from '../popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { SearchView } from './SearchView';
import { type ChooseParams, noValueKey, SlideFilterChooseStore } from './SlideFilterChooseStore';
import type { SlideFilterOption } from './SlideFilterItem';

interface Props {
  route: { params: ChooseParams };
  navigation: { goBack(): void };
}

/** Lists the values of a filter; one or several go back to the filter panel. */
export const SlideFilterChooseScreen = observer(function SlideFilterChooseScreen(props: Props) {
  const { route, navigation } = props;
  const { title = '', enableMulti = false, hiddenSearchBar } = route.params;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const insets = useSafeAreaInsets();
  const [store] = useState(() => new SlideFilterChooseStore(route.params));

  function choose(item: SlideFilterOption) {
    if (enableMulti) {
      store.toggle(item);
      return;
    }
    route.params.itemSelectedHandler?.(item);
    navigation.goBack();
  }

  function confirm() {
    const values = Array.from(store.selected.values());
    if (!values.length && !route.params.selected?.length) {
      Toast.show(spaced(AssetImages.str().请选择, title));
      return;
    }
    route.params.itemMultiSelectedHandler?.(values);
    navigation.goBack();
  }

  return (
    <Page style={{ paddingBottom: insets.bottom }}>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      {hiddenSearchBar ? null : (
        <SearchView
          hint={t('enterSearchKeyword')}
          onTextChange={(text) => store.search(text).catch(showError)}
        />
      )}
      <SeparatorLine height={10} transparent />
      <View style={styles.list}>
        <PagedList
          store={store}
          // Ticks are no part of the rows: a new map makes the list draw them again.
          extraData={Array.from(store.selected.keys()).join()}
          footerNoMoreDataText=""
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => (
            <ValueRow
              item={item}
              isSelected={enableMulti ? store.selected.has(String(item.key)) : undefined}
              onPress={choose}
            />
          )}
        />
      </View>
      {enableMulti ? <FormFooter text={t('confirm')} onClick={confirm} /> : null}
    </Page>
  );
});

interface RowProps {
  item: SlideFilterOption;
  /** Not given where one value is chosen. */
  isSelected?: boolean;
  onPress: (item: SlideFilterOption) => void;
}

function ValueRow({ item, isSelected, onPress }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable
      style={styles.row}
      timeout={isSelected === undefined ? 1000 : 0}
      accessibilityRole={isSelected === undefined ? 'button' : 'checkbox'}
      aria-checked={isSelected}
      onPress={() => onPress(item)}
    >
      {isSelected === undefined ? null : <Tick isOn={isSelected} />}
      <Text style={[styles.rowText, item.key === noValueKey && styles.noValue]}>
        {item.title || t('all')}
      </Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    list: { flex: 1 },
    row: {
      minHeight: 44,
      paddingHorizontal: 20,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    rowText: { ...text.value, flexShrink: 1 },
    noValue: { color: colors.qk_primaryColor },
  });
}
