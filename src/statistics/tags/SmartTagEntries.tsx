import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import {
  SolidColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { usageName } from '../../core/usage/usageName';
import { LabelMode, tagNames } from './LabelMode';

const TAGS: [mode: LabelMode, color: string][] = [
  [LabelMode.Hot, '#cb361f'],
  [LabelMode.Popular, SolidColors.pink],
  [LabelMode.Regular, SolidColors.blue],
  [LabelMode.Unsalable, SolidColors.purple],
];

interface Props {
  onOpen: (tag: { mode: LabelMode; name: string }) => void;
}

/** Leads to the goods by how they sell. */
export function SmartTagEntries({ onOpen }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);

  function open(mode: LabelMode) {
    track('UA_DIARY_GOODS_SMART_TAG', { step: usageName(tagNames[mode]) });
    onOpen({ mode, name: t(tagNames[mode]) });
  }

  return (
    <View style={styles.section}>
      <Text style={styles.title}>{t('smartTags')}</Text>
      <View style={styles.tags}>
        {TAGS.map(([mode, color]) => (
          <DebouncedTouchable
            key={mode}
            accessibilityRole="button"
            style={styles.tag}
            onPress={() => open(mode)}
          >
            <View style={[styles.dot, { backgroundColor: color }]} />
            <Text style={styles.name} numberOfLines={2}>
              {t(tagNames[mode])}
            </Text>
            <IconFont name="ic_arrow_10" size={10} color={color} />
          </DebouncedTouchable>
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    section: {
      marginTop: 10,
      padding: 12,
      gap: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.title, paddingHorizontal: 4 },
    tags: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    tag: {
      flexGrow: 1,
      flexBasis: '40%',
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 12,
      borderRadius: 8,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    dot: { width: 8, height: 8, borderRadius: 4 },
    name: { ...text.value, flex: 1 },
  });
}
