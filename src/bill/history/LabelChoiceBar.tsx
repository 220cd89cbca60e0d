import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { GradientButton } from '../../components/form/GradientButton';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';

interface Props {
  count: number;
  isAllChosen: boolean;
  onToggleAll: () => void;
  onPrint: () => void;
}

/** Below a list of purchases while some are chosen to print labels for their goods. */
export function LabelChoiceBar({ count, isAllChosen, onToggleAll, onPrint }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.bar, { paddingBottom: bottom + 8 }]}>
      <Touchable
        style={styles.all}
        hitSlop={10}
        accessibilityRole="checkbox"
        aria-checked={isAllChosen}
        onPress={onToggleAll}
      >
        <ChoiceMark isChosen={isAllChosen} />
        <Text style={styles.text}>{t('selectAll')}</Text>
      </Touchable>
      <GradientButton style={styles.button} onPress={onPrint}>
        <Text style={styles.buttonText}>{`${t('printTags')} (${count})`}</Text>
      </GradientButton>
    </View>
  );
}

export function ChoiceMark({ isChosen }: { isChosen: boolean }) {
  const { colors } = useTheme();
  return (
    <IconFont
      name={isChosen ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
      size={20}
      color={isChosen ? colors.qk_primaryColor : colors.qk_tertiaryInfoColor}
    />
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      paddingTop: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    all: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    text: text.body,
    button: { minWidth: 140, height: 40 },
    buttonText: { ...text.name, color: colors.qk_depthBgInfoColor },
  });
}
