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
import { type TextKey, t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { LabelMode } from './LabelMode';

const TAGS: [mode: LabelMode, name: TextKey, color: string][] = [
  [LabelMode.Hot, 'hotStyle', SolidColors.red],
  [LabelMode.Popular, 'popularStyle', SolidColors.orange],
  [LabelMode.Regular, 'normalStyle', SolidColors.blue],
  [LabelMode.Unsalable, 'unsalableStyle', SolidColors.purple],
];

interface Props {
  onOpen: (tag: { mode: LabelMode; name: string }) => void;
}

/** Leads to the goods by how they sell. */
export function SmartTagEntries({ onOpen }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);

  function open(mode: LabelMode, name: string) {
    track('UA_DIARY_GOODS_SMART_TAG', { step: name });
    onOpen({ mode, name });
  }

  return (
    <View style={styles.section}>
      <Text style={styles.title}>{t('smartTags')}</Text>
      <View style={styles.tags}>
        {TAGS.map(([mode, key, color]) => (
          <DebouncedTouchable
            key={mode}
            accessibilityRole="button"
            style={styles.tag}
            onPress={() => open(mode, t(key))}
          >
            <View style={[styles.dot, { backgroundColor: color }]} />
            <Text style={styles.name} numberOfLines={2}>
              {t(key)}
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
      flexBasis: 150,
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
