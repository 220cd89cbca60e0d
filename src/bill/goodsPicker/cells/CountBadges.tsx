import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { billKind } from '../../billKinds';
import type { CellProps } from './CellProps';

const LONGEST = 5;

/** How much of the goods the bill takes and returns, over the picture. */
export const CountBadges = observer(function CountBadges({ goodsItem, store }: CellProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { editStore, isMoveGoods } = store;
  const taken = editStore.takeItemNum(goodsItem);
  const returned = editStore.returnItemNum(goodsItem);
  const { takenLabel = 'mainCheck' } = billKind(editStore.billType);
  const label = isMoveGoods ? 'mainDemand' : takenLabel;
  return (
    <>
      {taken ? <Badge text={t(label)} count={taken} style={styles.taken} /> : null}
      {returned ? (
        <Badge text={t('mainReturn')} count={-returned} style={styles.returned} isReturn />
      ) : null}
    </>
  );
});

interface BadgeProps {
  text: string;
  count: number;
  style: object;
  isReturn?: boolean;
}

function Badge({ text, count, style, isReturn }: BadgeProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const isLong = String(count).length > LONGEST;
  const shown = isLong ? `${String(count).slice(0, LONGEST)}...` : count;
  return (
    <View style={[styles.badge, style]}>
      <Text
        style={[styles.text, isReturn && styles.returnedText, isLong && styles.longText]}
        numberOfLines={1}
      >
        {`${text}: ${shown}`}
      </Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors, isDark } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    badge: {
      alignSelf: 'flex-start',
      minWidth: 70,
      height: 28,
      marginBottom: 4,
      paddingLeft: 3,
      paddingRight: 10,
      justifyContent: 'center',
      borderTopRightRadius: 14,
      borderBottomRightRadius: 14,
    },
    taken: { backgroundColor: colors.qk_yellowColor },
    returned: { backgroundColor: colors.qk_primaryInfoColor },
    text: { ...text.body, color: '#333' },
    returnedText: { color: isDark ? '#333' : '#fff' },
    longText: { fontSize: ScreenScale.fontSize(12) },
  });
}
