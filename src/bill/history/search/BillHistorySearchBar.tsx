import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { SearchBar } from '../../../components/filter/SearchBar';
import { keepFocus } from '../../../components/form/keepFocus';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { showError } from '../../../components/popup/showError';
import { jumpToScan } from '../../../components/scan/jumpToScan';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { keyboard } from '../../../platform/keyboard';
import type { SearchValue } from './SearchValue';
import { type Suggestion, type SuggestionKind, SuggestionStore } from './SuggestionStore';

interface Props {
  placeholder: string;
  /** What the list is searched by. */
  searchedText?: string;
  /** Under which the searches are kept. */
  searchHistoryKey: string;
  /** What is suggested while one types. */
  autoTypes: readonly SuggestionKind[];
  /** Gets what is to be searched for; nothing while one only types. */
  onValueChange: (value: SearchValue) => void;
  openSlideFilter: () => void;
  /** The list shows less than it could. */
  isFiltered: boolean;
}

const MOST_LETTERS = 20;

/** A chosen suggestion in the field: "[客户:张三]". */
const LABELLED = /^\[[^:]*:(.*)\]$/;

/** Searches a list of bills by text, by what is suggested or by a scanned receipt, and opens its filters. */
export const BillHistorySearchBar = observer(function BillHistorySearchBar(props: Props) {
  const {
    placeholder,
    searchedText = '',
    searchHistoryKey,
    autoTypes,
    onValueChange,
    openSlideFilter,
  } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [text, setText] = useState(searchedText);
  useEffect(() => setText(searchedText), [searchedText]);
  const [store] = useState(() => new SuggestionStore(autoTypes));
  useEffect(() => () => store.clear(), [store]);

  function type(next: string) {
    if (next === text) return;
    setText(next);
    store.lookUp(next);
  }

  function submit(searched: string) {
    store.clear();
    // The chosen suggestion stands already.
    if (!LABELLED.test(searched)) onValueChange({ searchToken: searched });
  }

  function choose({ label, text: chosen, value }: Suggestion) {
    keyboard.dismiss();
    store.clear();
    const labelled = `[${t(label)}:${chosen}]`;
    setText(labelled);
    onValueChange({ searchToken: '', text: labelled, ...value });
  }

  function scan() {
    const didReceivedData = (code: string, done: (keepScanning: boolean) => void) => {
      done(false);
      setText(code);
      submit(code);
    };
    jumpToScan({ params: { didReceivedData } }).catch(showError);
  }

  return (
    <View style={styles.page}>
      <View style={styles.bar}>
        <SearchBar
          style={styles.search}
          hint={placeholder}
          value={text}
          // A suggestion may be longer, and stays whole.
          maxLength={Math.max(MOST_LETTERS, text.length)}
          historyKey={store.suggestions.length ? undefined : searchHistoryKey}
          onFocus={() => setText(text.replace(LABELLED, '$1'))}
          onChangeText={type}
          onSubmitSearch={submit}
        />
        <Touchable
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={t('scan')}
          onPress={scan}
        >
          <IconFont name="ic_scan" size={20} color={colors.qk_secondaryInfoColor} />
        </Touchable>
        <Touchable
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={t('filter')}
          onPress={openSlideFilter}
        >
          <IconFont
            name="ic_filter"
            size={20}
            color={props.isFiltered ? colors.qk_primaryColor : colors.qk_secondaryInfoColor}
          />
        </Touchable>
      </View>
      {store.suggestions.length ? (
        <>
          {/* The list below has nothing to do with what is typed yet: who goes on to it means that. */}
          <Pressable
            testID="popup-mask"
            accessible={false}
            style={styles.cover}
            onPress={() => submit(text)}
          />
          <View style={styles.suggestions} {...keepFocus}>
            {store.suggestions.map((suggestion) => (
              <Pressable
                key={suggestion.key}
                role="button"
                style={styles.suggestion}
                onPress={() => choose(suggestion)}
              >
                <Text style={styles.label}>{t(suggestion.label)}</Text>
                <Text style={styles.text} numberOfLines={1}>
                  {[suggestion.text, suggestion.name].filter(Boolean).join(' · ')}
                </Text>
              </Pressable>
            ))}
          </View>
        </>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { zIndex: 1 },
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 24,
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    search: { flex: 1, paddingRight: 0 },
    cover: {
      position: 'absolute',
      top: '100%',
      left: 0,
      right: 0,
      height: ScreenScale.Screen.height,
      backgroundColor: 'rgba(0, 0, 0, 0.5)',
    },
    suggestions: {
      position: 'absolute',
      top: '100%',
      left: 0,
      right: 0,
      paddingBottom: 8,
      borderBottomLeftRadius: 12,
      borderBottomRightRadius: 12,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
      boxShadow: '0 8px 16px #0000001f',
    },
    suggestion: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 20,
    },
    label: { ...text.note, width: 64 },
    text: { ...text.value, flex: 1 },
  });
}
