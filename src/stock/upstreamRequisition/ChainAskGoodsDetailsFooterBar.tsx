import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

/** Below a request: how much is on it, and what can be done with it. */
export function ChainAskGoodsDetailsFooterBar(props: { totalNum?: number; children?: ReactNode }) {
  const { totalNum = 0, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.bar}>
      <Text style={styles.text}>
        {t('sum1')}
        <Text style={styles.num}>{totalNum}</Text>
        {t('numUnit', { num: totalNum })}
      </Text>
      <View style={styles.actions}>{children}</View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    bar: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: 15,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: texts(theme).body,
    num: { color: colors.qk_primaryColor, fontVariant: ['tabular-nums'] },
    actions: { flex: 1, alignSelf: 'stretch', flexDirection: 'row', justifyContent: 'flex-end' },
  });
}
