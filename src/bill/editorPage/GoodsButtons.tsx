import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  onScan: () => void;
  onAdd: () => void;
  /** The step of a first job that is done with goods on the bill. */
  taskStepKey?: ShownStep;
}

/** The two ways to put goods on a bill by hand. */
export function GoodsButtons({ onScan, onAdd, taskStepKey }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.buttons}>
      <View style={styles.half}>
        <GoodsButton icon="ic_scan" title={t('scanGoods')} onPress={onScan} />
      </View>
      <NewbieTaskWrapper taskStepKey={taskStepKey} autoDone={false} style={styles.half}>
        <GoodsButton icon="jia" title={t('addGoods')} onPress={onAdd} />
      </NewbieTaskWrapper>
    </View>
  );
}

interface ButtonProps {
  icon: IconName;
  title: string;
  onPress: () => void;
}

function GoodsButton({ icon, title, onPress }: ButtonProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable style={styles.button} accessibilityRole="button" onPress={onPress}>
      <IconFont name={icon} size={18} color={colors.qk_primaryColor} />
      <Text style={styles.buttonText}>{title}</Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    buttons: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingVertical: 12 },
    half: { flex: 1 },
    button: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
      borderRadius: 22,
      borderWidth: 1,
      borderColor: theme.colors.qk_primaryColor,
    },
    buttonText: { ...text.link, fontWeight: '500' },
  });
}
