import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { TextPiece } from '../../core/texts/foundPieces';
import { t } from '../../core/texts/i18n';
import type { SettingsConfigItem } from '../settingsConfigs';
import type { SettingSearchResult } from './getSearchList';

interface Props {
  results: SettingSearchResult[] | null;
  onOpen: (item: SettingsConfigItem) => void;
}

export function SettingSearchList({ results, onOpen }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!results) return null;
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.list}>
      {results.length ? null : <Text style={styles.none}>{t('noMatchResult')}</Text>}
      {results.map(({ data, title }) => (
        <View key={`${data.targetScreen} ${data.title}`}>
          <ListViewTextArrowCell
            title={<Marked pieces={title} />}
            tapHandler={() => onOpen(data)}
          />
          <SeparatorLine />
        </View>
      ))}
    </ScrollView>
  );
}

function Marked({ pieces }: { pieces: TextPiece[] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Text style={styles.title}>
      {pieces.map(({ value, highLight }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the same letter may occur twice
        <Text key={index} style={highLight && styles.marked}>
          {value}
        </Text>
      ))}
    </Text>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    list: { paddingTop: 10 },
    none: {
      ...text.body,
      lineHeight: 100,
      textAlign: 'center',
      color: colors.qk_tertiaryInfoColor,
    },
    title: text.value,
    marked: { color: colors.qk_redColor },
  });
}
