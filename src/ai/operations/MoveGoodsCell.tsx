/*
 * Shows one item that could move to other shops: its picture and names, a line about the stock
 * here, and a row with a number and a tick for each suggested shop. The moves come from movesOf,
 * while the numbers and ticks are held by the store. A number changed in a shop's row goes to the
 * store, which the stock line asks whether too much is being given away. The parts that read the
 * store are observers of their own, so each follows just what it reads.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { NumberField } from '../../components/form/NumberField';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { goodsPicture } from '../../components/picture/goodsPicture';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { type Move, type MoveGoodsSuggestStore, movesOf } from './MoveGoodsSuggestStore';
import type { MoveItem } from './OperationsSvc';

interface Props {
  item: MoveItem;
  store: MoveGoodsSuggestStore;
}

/**
 * Used both for asking goodsPicture for the picture and for the box it is drawn in, so the two
 * stay equal.
 */
const PICTURE = 60;

/** A colour and size that rests here, and the shops where it sells. */
export const MoveGoodsCell = observer(function MoveGoodsCell({ item, store }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The shop's id is the key of its row, so an item should have one move per shop.
  return (
    <View style={styles.cell}>
      <MoveGoodsSpuCell item={item} />
      <MoveGoodsSuggestBar item={item} store={store} />
      {movesOf(item).map((move) => (
        <MoveGoodsSuggestCell key={move.shopId} item={move} store={store} />
      ))}
    </View>
  );
});

function MoveGoodsSpuCell({ item }: Pick<Props, 'item'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // An item without vxCaption gets an empty object, so reading the colour and size doesn't throw.
  // Empty parts are dropped before joining: "Red" and "M" give "Red M", while "M" alone gives "M"
  // without a leading space.
  const { name, code, vxCaption = {}, matchedTokens } = item;
  return (
    <View style={styles.goods}>
      <KZImageView name={name} style={styles.picture} {...goodsPicture(item, PICTURE)} />
      <View style={styles.texts}>
        <HighlightText style={styles.name} text={name} keywords={matchedTokens} numberOfLines={1} />
        <HighlightText style={styles.note} text={code} keywords={matchedTokens} numberOfLines={1} />
        <Text style={styles.spec}>
          {[vxCaption.colorId, vxCaption.sizeId].filter(Boolean).join(' ')}
        </Text>
      </View>
    </View>
  );
}

/** What there is to share out. */
const MoveGoodsSuggestBar = observer(function MoveGoodsSuggestBar({ item, store }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The wording and the red colour hang on the same question to the store, so they change
  // together. Both texts get the stock of this shop as num, not the sum that was typed.
  return (
    <View style={styles.bar}>
      <Text style={styles.note}>{t('moveTo')}</Text>
      <Text style={[styles.note, store.isTooMuch(item) && styles.fault]}>
        {t(store.isTooMuch(item) ? 'moreThanInStock' : 'stockHere', { num: item.stockNum })}
      </Text>
    </View>
  );
});

/**
 * Here the item is a single move to one shop, not the goods as in Props.
 */
interface SuggestProps {
  item: Move;
  store: MoveGoodsSuggestStore;
}

const MoveGoodsSuggestCell = observer(function MoveGoodsSuggestCell({ item, store }: SuggestProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The move itself is the key for its tick and its number, so has, toggle, numOf and changeNum
  // all get the same object.
  const isOn = store.ticked.has(item);
  return (
    <View style={styles.shop}>
      <Text style={styles.shopName} numberOfLines={1}>
        {item.name}
      </Text>
      <NumberField
        title={`${item.name} ${t('num')}`}
        style={styles.field}
        value={store.numOf(item)}
        onlyInteger
        emptyToZero
        onType={(num) => store.ticked.type(item, num)}
        onChange={(num) => {
          // The braces drop whatever changeNum returns, so NumberField gets nothing back from this
          // callback.
          store.changeNum(item, num);
        }}
      />
      <Touchable
        role="checkbox"
        aria-checked={isOn}
        aria-label={item.name}
        hitSlop={12}
        onPress={() => store.ticked.toggle(item)}
      >
        <Tick isOn={isOn} />
      </Touchable>
    </View>
  );
});

function getStyles(theme: Theme) {
  // All four components draw from this one sheet, so a change to note shows in the goods' code and
  // in the stock line alike. fault holds only a colour and has to follow note in the style list to
  // win over it.
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cell: { padding: 12, gap: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
    goods: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 4 },
    texts: { flex: 1, gap: 3 },
    name: text.label,
    note: text.caption,
    spec: { ...text.body, color: colors.qk_primaryInfoColor },
    bar: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
    fault: { color: colors.qk_redColor },
    shop: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      paddingHorizontal: 12,
      borderRadius: 6,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    shopName: { ...text.value, flex: 1 },
    field: { width: 80 },
  });
}
