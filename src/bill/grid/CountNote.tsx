import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import { listed } from '../../core/texts/punctuation';
import { BillType } from '../BillType';
import type { BillDetailItem } from '../editor/BillDetailItem';
import { shownNum } from '../editor/enteredNum';
import type { CellGridStore } from './CellGridStore';

/** A delivery has a style in all colours and sizes: their list would push away the fields below it. */
const MOST_LISTED = 4;

const piecesOf = ({ goodsItem }: BillDetailItem, num: number) =>
  [goodsItem.colorName, goodsItem.sizeName, `×\u00a0${num}`].filter(Boolean).join(' ');

/** Whoever enters more of a style hears that it is added, and can put right what is on the bill instead. */
export const CountNote = observer(function CountNote({ store }: { store: CellGridStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { linesOnBill, corrects } = store;
  if (!linesOnBill.length) return null;
  const isCheck = store.billStore.billType === BillType.CHECK;
  const nums = linesOnBill.map((line) => shownNum(store.billStore, line.num));
  const num = plus(0, ...nums);
  const pieces =
    linesOnBill.length > MOST_LISTED
      ? piecesText(num)
      : listed(linesOnBill.map((line, index) => piecesOf(line, nums[index])));
  const [added, replaced] = isCheck
    ? [t('countIsAdded', { num }), t('countIsReplaced', { num })]
    : [t('piecesAreAdded', { pieces }), t('piecesAreReplaced')];
  return (
    <View style={styles.note}>
      <Text style={styles.text}>
        {corrects ? replaced : added}
        {store.isExchange ? ` ${t('otherSizeKeepsPrice')}` : null}
      </Text>
      {store.canCorrect ? (
        <Touchable accessibilityRole="button" hitSlop={12} onPress={() => store.correctLines()}>
          <Text style={styles.link}>{t(isCheck ? 'correctCount' : 'correctPieces')}</Text>
        </Touchable>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    note: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    text: { ...text.body, flex: 1, color: colors.qk_primaryColor },
    link: { ...text.value, color: colors.qk_primaryColor, textDecorationLine: 'underline' },
  });
}
