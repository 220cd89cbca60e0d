import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { ConfirmButton, type ConfirmButtonProps } from '../form/ConfirmButton';
import { NewbieTaskWrapper } from '../guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../guide/newbie/newbieTaskSteps';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';

interface Props extends Pick<ConfirmButtonProps, 'onRefused'> {
  confirmTitle?: string;
  /** Puts the button right after the content. */
  hideSpacer?: boolean;
  /** Left out where there is nothing to confirm. */
  onConfirm?: () => void;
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
    onRefused,
    children,
  } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.bar}>
      {children}
      {!hideSpacer && <View style={styles.spacer} />}
      {onConfirm ? (
        <NewbieTaskWrapper taskStepKey={taskStepKey} isAbove>
          <ConfirmButton
            title={confirmTitle}
            style={styles.button}
            onRefused={onRefused}
            onPress={onConfirm}
          />
        </NewbieTaskWrapper>
      ) : null}
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    bar: {
      height: 56,
      flexDirection: 'row',
      alignItems: 'center',
      borderTopWidth: StyleSheet.hairlineWidth * 2,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    spacer: { flex: 1 },
    button: { minWidth: 120, marginRight: 16, paddingHorizontal: 16 },
  });
}
