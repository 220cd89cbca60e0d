import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { HighlightText } from '../../components/form/HighlightText';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { SwipeRow } from '../../components/list/SwipeRow';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { defaultUnit } from '../../core/defaultUnit';
import { isChineseLocale, t } from '../../core/texts/i18n';

/** "3件货品" */
const goodsText = (count: number) =>
  isChineseLocale() ? count + defaultUnit.name + t('goods') : t('goodsCount', { count });

interface Props {
  title?: string;
  /** The texts that a search looks for. */
  keywords?: string[];
  /** How many goods have it; not shown while it isn't known. */
  numberOfGoods?: number;
  isDisable?: boolean;
  isDefault?: boolean;
  /** Without it a swipe does nothing. */
  onDisableStatusChanged?: () => void;
  onItemClick?: () => void;
}

/** An entry by which goods are described. A swipe takes it out of use, or back into it. */
export const GoodsPropsItem = observer(function GoodsPropsItem(props: Props) {
  const { title = '', keywords, numberOfGoods = -1, isDisable = false, isDefault } = props;
  const { onDisableStatusChanged, onItemClick } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const action = {
    text: t(isDisable ? 'startUse' : 'stopUsing'),
    isSafe: isDisable,
  };
  return (
    <SwipeRow
      rightActions={
        onDisableStatusChanged && [{ ...action, onPress: () => onDisableStatusChanged() }]
      }
    >
      <DebouncedTouchable
        style={[styles.row, isDisable && styles.stopped]}
        accessibilityRole="button"
        onPress={onItemClick}
      >
        <HighlightText style={styles.title} text={title} keywords={keywords} />
        {isDefault ? <Text style={styles.tag}>{t('default')}</Text> : null}
        <View style={styles.space} />
        {isDisable ? <IconFont {...IconConfigs.stopUsed} size={39} style={styles.stamp} /> : null}
        {numberOfGoods >= 0 ? <Text style={styles.count}>{goodsText(numberOfGoods)}</Text> : null}
        <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
      </DebouncedTouchable>
    </SwipeRow>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    row: {
      minHeight: 50,
      paddingHorizontal: 16,
      paddingVertical: 8,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    stopped: { backgroundColor: colors.qk_primaryBackgroundColor },
    title: { ...texts(theme).value, flexShrink: 1 },
    space: { flex: 1 },
    count: texts(theme).note,
    tag: {
      paddingHorizontal: 5,
      paddingVertical: 3,
      borderWidth: 1,
      borderRadius: 4,
      fontSize: ScreenScale.fontSize(10),
      borderColor: colors.qk_secondaryButtonBorderColor,
      color: colors.qk_tertiaryInfoColor,
    },
    stamp: { marginVertical: -8 },
  });
}
