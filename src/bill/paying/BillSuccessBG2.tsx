import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { device } from '../../platform/device';

interface Props {
  isReturn?: boolean;
  children?: ReactNode;
}

/** The card at the top of a success page: a band in the colour of the bill above a panel. */
export function BillSuccessBG2({ isReturn, children }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const backgroundColor = isReturn ? colors.qk_yellowColor : colors.qk_primaryColor;
  return (
    <View style={[styles.card, { backgroundColor }]}>
      <View style={styles.panel} />
      {children}
      <SeparatorLine />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  const radius = { borderTopLeftRadius: 15, borderTopRightRadius: 15 };
  const isTablet = device.isIPad || device.isTablet;
  return StyleSheet.create({
    card: { height: isTablet ? 140 : 125, marginTop: 10, marginHorizontal: 14, ...radius },
    panel: {
      position: 'absolute',
      top: 5,
      left: 0,
      right: 0,
      height: isTablet ? 133 : 120,
      ...radius,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
