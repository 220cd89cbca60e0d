import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { searchHistory } from '../../components/filter/searchHistory';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { GLOBAL_SEARCH_STORAGE_KEY } from './GlobalSearchStore';

/** What the user searched for before; a tap searches for it again. */
export function SearchHistory({ onPick }: { onPick: (text: string) => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [terms, setTerms] = useState<string[]>([]);

  useEffect(() => {
    searchHistory.load(GLOBAL_SEARCH_STORAGE_KEY).then(setTerms);
  }, []);

  function clear() {
    setTerms([]);
    searchHistory.clear(GLOBAL_SEARCH_STORAGE_KEY);
  }

  if (!terms.length) return <Text style={styles.hint}>{t('globalSearchTip')}</Text>;
  return (
    <View style={styles.page}>
      <View style={styles.header}>
        <Text style={styles.caption}>{t('searchHistory')}</Text>
        <Touchable hitSlop={10} role="button" onPress={clear}>
          <Text style={styles.caption}>{t('clear')}</Text>
        </Touchable>
      </View>
      <View style={styles.terms}>
        {terms.map((term) => (
          <Touchable
            key={term}
            hitSlop={6}
            role="button"
            style={styles.term}
            onPress={() => onPick(term)}
          >
            <Text style={styles.termText} numberOfLines={1}>
              {term}
            </Text>
          </Touchable>
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { padding: 20, gap: 14 },
    hint: { ...text.body, marginTop: 80, textAlign: 'center', color: colors.qk_tertiaryInfoColor },
    header: { flexDirection: 'row', justifyContent: 'space-between' },
    caption: text.note,
    terms: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
    term: {
      maxWidth: '100%',
      height: 32,
      justifyContent: 'center',
      paddingHorizontal: 14,
      borderRadius: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    termText: { ...text.note, color: colors.qk_primaryInfoColor },
  });
}
