import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { GlobalSearchType } from './GlobalSearchType';
import { kindTitles } from './getRoutes';

interface Props {
  type: GlobalSearchType;
  jumpTo: (type: GlobalSearchType) => void;
}

/** Names a kind of results, and leads to its own page. */
export function SectionHeader({ type, jumpTo }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity role="button" style={styles.row} onPress={() => jumpTo(type)}>
      <Text style={styles.title}>{type === GlobalSearchType.ALL ? '' : t(kindTitles[type])}</Text>
      <View style={styles.more}>
        <Text style={styles.moreText}>{t('sectionViewMore')}</Text>
        <IconFont name="ic_arrow_10" size={10} color="#8C8C8C" />
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingLeft: 20,
      paddingRight: 10,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    title: text.value,
    more: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    moreText: text.note,
  });
}
