import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconConfigs } from '../../../components/icons/IconConfigs';
import { IconFont } from '../../../components/icons/IconFont';
import { GoodsKZImageView } from '../../../components/picture/GoodsKZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { discountText } from '../../../core/texts/discountText';
import { countText } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { spaced } from '../../../core/texts/punctuation';
import { inUnits, unitText } from '../../../core/texts/unitText';
import { variantText } from '../../../core/texts/variantText';
import { LineMarks } from '../../cells/LineMarks';
import type { BillFullLine } from '../BillFullRecord';
import { badgeOf } from './badgeOf';
import { GoodsGroupStore, isBoughtBefore, priceText, unitOf } from './GoodsGroupStore';
import { LineParticulars } from './LineParticulars';

/** How many pieces came back since. */
function ReturnedNote({ num = 0 }: { num?: number }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return num > 0 ? <Text style={styles.returned}>{t('hasReturnedNum', { n: num })}</Text> : null;
}

/** One colour and size. A tap shows its particulars. */
export const ItemView = observer(function ItemView({ item }: { item: BillFullLine }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const isGift = item.realPrice === 0;
  return (
    <TouchableOpacity
      style={styles.line}
      accessibilityRole="button"
      onPress={() => LineParticulars.show(item)}
    >
      {isBoughtBefore(item) ? <IconFont {...IconConfigs.goodsReplenish} size={14} /> : null}
      <View style={styles.variant}>
        <Text style={styles.spec} numberOfLines={2}>
          {variantText(item.vxCaption?.colorId, item.vxCaption?.sizeId)}
        </Text>
        {item.rem ? <Text style={styles.rem}>{item.rem}</Text> : null}
        <ReturnedNote num={item.returnNum} />
      </View>
      <Text style={styles.detail}>
        {isGift ? null : `${priceText(item)} × `}
        <Text style={styles.num}>{countText(item.num)}</Text>
        {spaced('', unitText(item.num, unitOf(item)))}
      </Text>
      {isGift ? null : <Text style={styles.lineMoney}>{moneyText(item.money)}</Text>}
    </TouchableOpacity>
  );
});

interface Props {
  items: BillFullLine[];
  isOpen: boolean;
}

/** A style on a saved sale, with its colours and sizes folded below. */
export const SaleBillDetailsSPUCell = observer(function SaleBillDetailsSPUCell({
  items,
  isOpen,
}: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // What is to be altered on a piece is seen without a tap.
  const isUnfolded = isOpen || items.some(({ rem }) => rem);
  const [store] = useState(() => new GoodsGroupStore(items, isUnfolded));
  useEffect(() => store.setItems(items), [store, items]);
  const { template, badge, totalNum, totalMoney, isGift, fold } = store;
  return (
    <View style={styles.card}>
      <TouchableOpacity
        style={styles.head}
        accessibilityRole="button"
        aria-expanded={fold}
        onPress={() => store.toggle()}
      >
        <GoodsKZImageView
          name={template.dresName}
          source={store.imageSource}
          urls={store.imageUrls}
          shopSpuFlag={template.shopSpuFlag}
          style={styles.picture}
        />
        <View style={styles.main}>
          <Text style={styles.name} numberOfLines={2}>
            {template.dresName}
          </Text>
          <Text style={styles.note}>{template.dresCode}</Text>
          {badge || store.repFlag ? (
            <View style={styles.marks}>
              {badge ? <LineMarks marks={[badge]} /> : null}
              {store.repFlag ? <IconFont {...IconConfigs.goodsReplenish} size={14} /> : null}
            </View>
          ) : null}
        </View>
        <View style={styles.sums}>
          {isGift ? null : <Text style={styles.money}>{moneyText(totalMoney)}</Text>}
          <View style={styles.pieces}>
            <IconFont
              name="ic_arrow_10"
              size={10}
              color={colors.qk_tertiaryInfoColor}
              style={fold ? styles.up : styles.down}
            />
            <Text style={styles.note}>
              {store.showDiscount && store.totalDiscount
                ? `${discountText(store.totalDiscount)} · `
                : ''}
              {inUnits(totalNum, store.unitName)}
            </Text>
          </View>
          {fold ? null : <ReturnedNote num={store.returnedNum} />}
        </View>
      </TouchableOpacity>
      {fold ? store.items.map((item) => <ItemView key={item.id} item={item} />) : null}
    </View>
  );
});

/** A single line, in shops that sell by colour and size. */
export const SaleBillDetailsSKUCell = observer(function SaleBillDetailsSKUCell({
  item,
}: {
  item: BillFullLine;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const store = useMemo(() => new GoodsGroupStore([item]), [item]);
  const badge = badgeOf(item);
  const specs = variantText(item.vxCaption?.colorId, item.vxCaption?.sizeId);
  return (
    <TouchableOpacity
      style={[styles.card, styles.head]}
      accessibilityRole="button"
      onPress={() => LineParticulars.show(item, true)}
    >
      <GoodsKZImageView
        name={item.dresName}
        source={store.imageSource}
        urls={store.imageUrls}
        shopSpuFlag={item.shopSpuFlag}
        style={styles.picture}
      />
      <View style={styles.main}>
        <Text style={styles.name} numberOfLines={2}>
          {item.dresName}
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {item.dresCode}
        </Text>
        {specs ? <Text style={styles.specs}>{specs}</Text> : null}
        {item.rem ? <Text style={styles.rem}>{item.rem}</Text> : null}
        <View style={styles.marks}>
          {badge ? <LineMarks marks={[badge]} /> : null}
          {isBoughtBefore(item) ? <IconFont {...IconConfigs.goodsReplenish} size={14} /> : null}
        </View>
      </View>
      <View style={styles.sums}>
        {store.isGift ? null : <Text style={styles.money}>{moneyText(item.money)}</Text>}
        <Text style={styles.note}>
          {store.isGift ? null : `${priceText(item)} × `}
          <Text style={styles.num}>{countText(item.num)}</Text>
          {spaced('', unitText(item.num, unitOf(item)))}
        </Text>
        <ReturnedNote num={item.returnNum} />
      </View>
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: { marginBottom: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
    head: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      paddingVertical: 10,
    },
    picture: { width: 60, height: 60, borderRadius: 8 },
    main: { flex: 1, gap: 3 },
    name: text.value,
    note: text.note,
    specs: text.body,
    returned: { ...text.note, color: colors.qk_redColor },
    rem: { ...text.caption, color: colors.qk_orangeColor },
    marks: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    sums: { alignItems: 'flex-end', gap: 4 },
    pieces: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    money: text.heading,
    up: { transform: [{ rotate: '-90deg' }] },
    down: { transform: [{ rotate: '90deg' }] },
    line: {
      minHeight: 40,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: 8,
      marginHorizontal: 16,
      paddingVertical: 6,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    // With enlarged letters its money stands below.
    variant: { flexGrow: 1, flexShrink: 1, flexBasis: 72, gap: 3 },
    spec: text.body,
    detail: text.note,
    num: { ...text.body, color: colors.qk_primaryInfoColor, fontWeight: '600' },
    lineMoney: { ...text.value, minWidth: 76, marginLeft: 'auto', textAlign: 'right' },
  });
}
