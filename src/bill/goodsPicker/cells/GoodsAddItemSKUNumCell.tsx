import { observer } from 'mobx-react-lite';
import { Text, View } from 'react-native';
import { NumberField } from '../../../components/form/NumberField';
import { Stepper } from '../../../components/form/Stepper';
import { SwipeRow } from '../../../components/list/SwipeRow';
import { mentionError } from '../../../components/popup/mentionError';
import { useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { plus } from '../../../core/numbers/DecimalMath';
import { stepped } from '../../../core/numbers/stepped';
import { t } from '../../../core/texts/i18n';
import { BillType } from '../../BillType';
import { billKind } from '../../billKinds';
import { shownNum } from '../../editor/enteredNum';
import type { CellProps } from './CellProps';
import { getEntryStyles } from './entryStyles';

interface Props extends CellProps {
  /** Counts the pieces that are given away. */
  isGift?: boolean;
}

/** The quantity of picked goods; a swipe puts them back. */
export const GoodsAddItemSKUNumCell = observer(function GoodsAddItemSKUNumCell(props: Props) {
  const { goodsItem, store, isGift = false } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getEntryStyles);
  const lines = isGift ? store.stashGiftDetails : store.stashDetails;
  const { editStore } = store;
  const num = shownNum(editStore, lines.get(goodsItem.key)?.num);
  if (num === undefined) return null;

  const { billType, disablePositiveGoods } = editStore;
  const onBill = isGift ? [] : editStore.linesLike({ goodsItem, num: 1 });
  const present = plus(0, ...onBill.map((line) => line.num));
  const title = [goodsItem.name, goodsItem.colorName, goodsItem.sizeName, t('quantity')].join(' ');
  const bought = isGift ? undefined : store.boughtTimes(goodsItem);

  function step(by: number) {
    // Read anew: fast presses come before the next drawing.
    const current = shownNum(editStore, lines.get(goodsItem.key)?.num ?? 0);
    store.changeNum(goodsItem, stepped(current, by), isGift).catch(mentionError);
  }

  const remove = {
    text: t('delete'),
    onPress: () => store.drop(goodsItem, isGift),
  };

  return (
    <View style={styles.swipe}>
      <SwipeRow rightActions={[remove]}>
        <View style={styles.row}>
          <Text style={styles.title}>{t('quantity')}</Text>
          {isGift ? <Text style={[styles.badge, styles.gift]}>{t('giftMark')}</Text> : null}
          {bought ? <Text style={styles.badge}>{t('boughtTimes', { n: bought })}</Text> : null}
          <View style={styles.space} />
          <NumberField
            title={isGift ? `${title} ${t('gift')}` : title}
            style={styles.field}
            value={num}
            unit={goodsItem.unitName}
            negativeEnable={!isGift && !disablePositiveGoods && Boolean(billKind(billType).party)}
            emptyToZero
            onChange={(typed) => store.changeNum(goodsItem, typed, isGift)}
          />
          <Stepper style={styles.stepper} title={title} num={num} onValueChange={step} />
        </View>
      </SwipeRow>
      {present ? (
        <Text style={styles.note}>
          {billType === BillType.CHECK
            ? t('countIsAdded', { num: present })
            : t('piecesAreAdded', { pieces: present })}
        </Text>
      ) : null}
    </View>
  );
});
