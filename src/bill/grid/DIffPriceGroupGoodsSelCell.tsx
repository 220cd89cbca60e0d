import { observer } from 'mobx-react-lite';
import { type Ref, useRef } from 'react';
import { StyleSheet, Text, type TextInput, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { Stepper } from '../../components/form/Stepper';
import { Touchable } from '../../components/form/Touchable';
import { known } from '../../components/list/ListBaseStore';
import { askDiscount } from '../../components/popup/askDiscount';
import { mentionError } from '../../components/popup/mentionError';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { round } from '../../core/numbers/DecimalMath';
import { discountFrom, discountIn } from '../../core/numbers/discount';
import { stores } from '../../core/stores';
import { discountTag } from '../../core/texts/discountText';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { inUnits } from '../../core/texts/unitText';
import type { BillDetailItem } from '../editor/BillDetailItem';
import { shownNum, takesMinus } from '../editor/enteredNum';
import { StrideShopStockStore } from '../goodsRecords/StrideShopStockStore';
import type { Cell } from './CellGridStore';
import type { DiffPriceGroupGoodsSelStore } from './DiffPriceGroupGoodsSelStore';
import { seesPrice } from './goodsPrice';

interface Props {
  cell: Cell;
  store: DiffPriceGroupGoodsSelStore;
  /** Shows what other shops have. */
  onStockPress: () => void;
  /** Enter was pressed in the quantity. */
  onSubmit: () => void;
  ref: Ref<TextInput>;
}

const HIDDEN = '**';
const MAX_DISCOUNT = 1000;

/** One colour and size with a price, a stock and a quantity of its own. */
export const DIffPriceGroupGoodsSelCell = observer(function DIffPriceGroupGoodsSelCell(
  props: Props,
) {
  const { cell, store, onStockPress, onSubmit, ref } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billStore, giftItem, invData, goodsItem, enableGift } = store;
  const title = [cell.color.name, cell.size.name].filter(Boolean).join('/');
  const line = store.lineOf(cell);
  const gift = giftItem.details.get(cell.key);
  const isPriceShown = seesPrice(billStore, goodsItem);
  const stock = billStore.showInv ? HIDDEN : known(invData, invData?.[cell.key]?.stockNum);

  const seesOtherShops = StrideShopStockStore.showMultiShopStock;

  return (
    <View style={styles.cell}>
      <View style={styles.heading}>
        <View style={styles.texts}>
          <Text style={styles.spec}>{title}</Text>
          {isPriceShown ? (
            <Text style={styles.price}>{moneyText(billStore.getPrice(store.goodsOf(cell)))}</Text>
          ) : null}
          <Touchable
            disabled={!seesOtherShops}
            focusable={false}
            hitSlop={8}
            onPress={onStockPress}
          >
            <Text style={[styles.stock, seesOtherShops && styles.link]}>
              {`${t('inventory')} ${inUnits(stock, goodsItem.unitName)}`}
            </Text>
          </Touchable>
        </View>
        {enableGift && !gift ? (
          <Touchable
            style={styles.gift}
            accessibilityRole="button"
            accessibilityLabel={`${title} ${t('addGift')}`}
            focusable={false}
            hitSlop={8}
            onPress={() => store.stepGiftDetails(cell, 1).catch(mentionError)}
          >
            <Text style={styles.giftText}>{t('addGift')}</Text>
          </Touchable>
        ) : null}
      </View>
      <NumItem
        ref={ref}
        title={t('quantity')}
        label={title}
        num={shownNum(billStore, line?.num)}
        unit={goodsItem.unitName}
        enableNegative={takesMinus(billStore)}
        onType={(num) => store.typeNum(cell, num)}
        onChange={(num) => store.updateNum(cell, num)}
        onStep={(step) => store.stepNum(cell, step).catch(mentionError)}
        onSubmit={onSubmit}
      />
      {line && isPriceShown ? <PriceItem cell={cell} line={line} store={store} /> : null}
      {gift ? (
        <NumItem
          title={t('gift')}
          label={`${title} ${t('gift')}`}
          num={gift.num}
          unit={goodsItem.unitName}
          enableNegative={Boolean(billStore.enableNegativeGoods)}
          onChange={(num) => store.updateGiftDetails(cell, num)}
          onStep={(step) => store.stepGiftDetails(cell, step).catch(mentionError)}
        />
      ) : null}
    </View>
  );
});

interface NumItemProps {
  title: string;
  /** Tells the field from those of other cells. */
  label: string;
  num?: number;
  unit: string;
  enableNegative: boolean;
  onType?: (num: number) => void;
  onChange: (num: number) => unknown;
  onStep: (step: number) => void;
  onSubmit?: () => void;
  ref?: Ref<TextInput>;
}

function NumItem(props: NumItemProps) {
  const { title, label, num, unit, enableNegative, onType, onChange, onStep, onSubmit, ref } =
    props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.title}>{title}</Text>
      <NumberField
        ref={ref}
        title={label}
        value={num}
        unit={unit}
        negativeEnable={enableNegative}
        emptyToZero
        style={styles.num}
        onType={onType}
        onChange={onChange}
        onSubmitEditing={onSubmit}
      />
      <Stepper style={styles.stepper} title={label} num={num} onValueChange={onStep} />
    </View>
  );
}

interface PriceItemProps {
  cell: Cell;
  line: BillDetailItem;
  store: DiffPriceGroupGoodsSelStore;
}

const PriceItem = observer(function PriceItem({ cell, line, store }: PriceItemProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { editPriceable, priceTypeName } = store;
  const field = useRef<TextInput>(null);
  const { priceScale } = stores.commonStore;
  const percent = discountIn('percent', line.showDiscount);

  function enterDiscount() {
    askDiscount({
      title: t('discount'),
      paid: percent,
      findFault: (paid) =>
        paid && Number(paid) >= 0 && Number(paid) <= MAX_DISCOUNT
          ? undefined
          : t('pleaseInputCustomNumber', { minNumber: 0, maxNumber: MAX_DISCOUNT }),
      onConfirm: (paid) => store.updateDiscount(cell, discountFrom('percent', paid)),
    });
  }

  return (
    <View style={styles.row}>
      <Text style={styles.title} onPress={() => field.current?.focus()}>
        {priceTypeName}
      </Text>
      <Touchable
        disabled={!editPriceable}
        accessibilityRole="button"
        accessibilityLabel={`${cell.color.name}/${cell.size.name} ${t('discount')}`}
        focusable={false}
        hitSlop={8}
        onPress={enterDiscount}
      >
        <Text style={styles.discount}>{discountTag(line.showDiscount)}</Text>
      </Touchable>
      <NumberField
        ref={field}
        title={`${cell.color.name}/${cell.size.name} ${priceTypeName}`}
        style={styles.input}
        value={round(line.realPrice, priceScale)}
        isMoney
        takesSame
        editable={editPriceable}
        onChange={(price) => store.updatePrice(cell, round(price, priceScale))}
      />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const padding = 15 * ScreenScale.marginScale();
  return StyleSheet.create({
    cell: {
      marginBottom: 9,
      paddingHorizontal: padding,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    heading: { minHeight: 56, flexDirection: 'row', alignItems: 'center' },
    texts: { flex: 1, flexDirection: 'row', alignItems: 'baseline', columnGap: 16 },
    spec: { ...text.body, minWidth: 72, fontWeight: '500', color: colors.qk_primaryInfoColor },
    price: { ...text.note, fontWeight: '600', color: colors.qk_primaryInfoColor },
    stock: { ...text.note, color: colors.qk_secondaryInfoColor },
    link: { textDecorationLine: 'underline' },
    gift: {
      paddingHorizontal: 8,
      paddingVertical: 3,
      borderRadius: 5,
      borderWidth: StyleSheet.hairlineWidth * 2,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    giftText: { ...text.caption, color: colors.qk_secondaryInfoColor },
    row: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    title: { ...text.body, flex: 1 },
    discount: {
      ...text.caption,
      minWidth: 44,
      paddingHorizontal: 6,
      borderRadius: 4,
      overflow: 'hidden',
      textAlign: 'center',
      color: '#fff',
      backgroundColor: colors.qk_greenTagColor,
    },
    // Above the steps of the quantity.
    input: { width: 72, height: '100%', marginRight: 93 },
    num: { width: 72, height: '100%' },
    stepper: { marginLeft: 4 },
  });
}
