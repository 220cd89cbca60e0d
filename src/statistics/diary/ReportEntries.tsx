import { ScrollView, StyleSheet, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FittingText } from '../../platform/FittingText';
import type { ReportOpener } from '../ReportScopeStore';
import { HomeFestivalBackground } from './HomeFestivalBackground';
import { useReportEntries } from './useReportEntries';

const NARROWEST = 70;
/** As wide as what stands below. */
const WIDEST = 1120;

interface Props extends Pick<ScreenProps, 'navigation'> {
  /** The days and shops that the diary shows. */
  opener: ReportOpener;
}

/** The ways from the diary to the other reports. */
export function ReportEntries({ navigation, opener }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width, height } = useLayout();
  const entries = useReportEntries(navigation, opener);
  if (!entries.length) return null;
  const entryWidth = Math.max(NARROWEST, Math.min(width, WIDEST) / entries.length);
  return (
    <View style={styles.bar}>
      <HomeFestivalBackground showBottom={height >= width} />
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.entries}
      >
        {entries.map(({ text, icon, handler }) => (
          <TouchableOpacity
            key={text}
            role="button"
            style={[styles.entry, { width: entryWidth }]}
            onPress={handler}
          >
            <IconFont
              circle
              name={icon}
              size={18}
              viewSize={36}
              color={colors.qk_primaryColor}
              backgroundColor={colors.qk_secondaryBackgroundColor}
            />
            {/* Japanese names have no blanks, and would be broken within a word. */}
            <FittingText style={styles.text} numberOfLines={t(text).includes(' ') ? 2 : 1}>
              {t(text)}
            </FittingText>
          </TouchableOpacity>
        ))}
      </ScrollView>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    bar: { paddingTop: 10, overflow: 'hidden' },
    // One line of text or two: the icons stand side by side.
    entries: {
      minHeight: 80,
      marginHorizontal: 'auto',
      paddingTop: 8,
      paddingBottom: 4,
      alignItems: 'flex-start',
    },
    entry: { alignItems: 'center', gap: 6, paddingHorizontal: 4 },
    text: { ...text.note, textAlign: 'center', color: theme.colors.qk_primaryInfoColor },
  });
}
