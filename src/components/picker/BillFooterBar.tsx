import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { DebouncedTouchable } from '../form/DebouncedTouchable';
import { NewbieTaskWrapper } from '../guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../guide/newbie/newbieTaskSteps';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  confirmTitle?: string;
  /** Puts the button right after the content. */
  hideSpacer?: boolean;
  onConfirm: () => void;
  taskStepKey?: ShownStep;
  children?: ReactNode;
}

/** The bar below a picker with its main button at the right. */
export function BillFooterBar(props: Props) {
  const {
    confirmTitle = t('confirm'),
    hideSpacer = false,
    onConfirm,
    taskStepKey,
    children,
  } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <View style={styles.bar}>
      {children}
      {!hideSpacer && <View style={styles.spacer} />}
      <NewbieTaskWrapper taskStepKey={taskStepKey} isAbove style={styles.press}>
        <DebouncedTouchable accessibilityRole="button" onPress={onConfirm} style={styles.whole}>
          <LinearGradient {...theme.colors.gradientColor} style={styles.button}>
            <Text style={styles.title}>{confirmTitle}</Text>
          </LinearGradient>
        </DebouncedTouchable>
      </NewbieTaskWrapper>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      borderTopWidth: StyleSheet.hairlineWidth * 2,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    spacer: { flex: 1 },
    // As high as the bar within its border.
    press: { alignSelf: 'stretch' },
    whole: { flex: 1 },
    button: {
      minWidth: 120,
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 12,
    },
    title: { ...text.label, textAlign: 'center', color: colors.qk_depthBgInfoColor },
  });
}
