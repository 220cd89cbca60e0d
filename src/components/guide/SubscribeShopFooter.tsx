import { StyleSheet, Text, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { GradientButton } from '../form/GradientButton';
import { Touchable } from '../form/Touchable';
import { Tick } from '../icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  isSelAll: boolean;
  onSelAllStateChange: () => void;
  onConfirm: () => void;
}

export function SubscribeShopFooter({ isSelAll, onSelAllStateChange, onConfirm }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.bar}>
      <Touchable
        style={styles.all}
        hitSlop={{ left: 20, right: 20, top: 10, bottom: 10 }}
        accessibilityRole="checkbox"
        aria-checked={isSelAll}
        onPress={onSelAllStateChange}
      >
        <Tick isOn={isSelAll} />
        <Text style={styles.allText}>{t('selectAll')}</Text>
      </Touchable>
      <GradientButton
        style={styles.confirm}
        containerStyle={styles.confirmFill}
        onPress={onConfirm}
      >
        <Text style={styles.confirmText}>{t('confirm')}</Text>
      </GradientButton>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      height: 50,
      paddingLeft: 20,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    all: { flexDirection: 'row', alignItems: 'center' },
    allText: { ...text.label, marginLeft: 5 },
    confirm: { width: 120, height: 50 },
    confirmFill: { alignItems: 'center', justifyContent: 'center' },
    confirmText: { ...text.label, color: colors.qk_depthBgInfoColor },
  });
}
