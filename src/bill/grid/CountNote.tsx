import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import type { CellGridStore } from './CellGridStore';

/** Whoever counts a style once more hears that it is added, and can put the first count right instead. */
export const CountNote = observer(function CountNote({ store }: { store: CellGridStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { countedLines, corrects } = store;
  if (!countedLines.length) return null;
  const num = plus(0, ...countedLines.map((line) => line.num));
  return (
    <View style={styles.note}>
      <Text style={styles.text}>{t(corrects ? 'countIsReplaced' : 'countIsAdded', { num })}</Text>
      {corrects ? null : (
        <Touchable accessibilityRole="button" hitSlop={12} onPress={() => store.correctCount()}>
          <Text style={styles.link}>{t('correctCount')}</Text>
        </Touchable>
      )}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    note: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    text: { ...text.body, flex: 1, color: colors.qk_primaryColor },
    link: { ...text.value, color: colors.qk_primaryColor, textDecorationLine: 'underline' },
  });
}
