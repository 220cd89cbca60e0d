import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { GoodsRow } from '../GoodsRow';

/** Behind the name of goods: whether they are on offer, or no longer sold. */
export function GoodsBadges({ special, flag }: Pick<GoodsRow, 'special' | 'flag'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      {special === 1 ? <Text style={styles.special}>{t('specialPrice')}</Text> : null}
      {flag === 1 ? null : <Text style={styles.stopped}>{t('stopped')}</Text>}
    </>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const badge = {
    ...texts(theme).caption,
    borderRadius: 4,
    overflow: 'hidden',
    paddingHorizontal: 5,
    color: colors.qk_depthBgInfoColor,
  } as const;
  return StyleSheet.create({
    special: { ...badge, backgroundColor: colors.qk_redTagColor },
    stopped: { ...badge, backgroundColor: colors.qk_grayTagColor },
  });
}
