import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { isCheaper, timeLimitPrice } from '../../bill/editor/linePrice';
import { roundAmount } from '../../bill/editor/roundAmount';
import { DiscountField } from '../../components/form/DiscountField';
import { NumberField } from '../../components/form/NumberField';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { SwipeRow } from '../../components/list/SwipeRow';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { discountFrom } from '../../core/numbers/discount';
import { stores } from '../../core/stores';
import { discountText } from '../../core/texts/discountText';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { GoodsRow } from '../../goods/GoodsRow';
import type { ChosenGoods } from '../../goods/goodsWithIds';
import { salePriceOf, salePriceText } from '../../goods/prices/salePriceOf';
import type { DiscountGoodsStore } from './DiscountGoodsStore';
import { ExecType, entryOf, faultTexts, type GoodsRule, ruleNumber } from './goodsRule';

const PICTURE_SIZE = 90;

/** What the till asks for a piece: null for its usual price, nothing while that isn't known, or not for this user. */
function priceWith(rule: GoodsRule, goods: GoodsRow) {
  const { execVal } = entryOf(rule);
  if (!execVal) return;
  const price = Number(salePriceOf(goods));
  const offer = { spuId: rule.spuId, execVal };
  if (goods.special === 1 || (price > 0 && !isCheaper(offer, price))) return null;
  if (rule.execType === ExecType.discount && Number.isNaN(price)) return;
  const { salesPriceRoundoffMode, priceScale } = stores.commonStore;
  return roundAmount(timeLimitPrice(offer, price), salesPriceRoundoffMode, priceScale);
}

interface Props {
  store: DiscountGoodsStore;
  goods: ChosenGoods;
  canEdit: boolean;
}

/** One of a discount's goods, with what it costs then. */
export const GoodsPriceEditView = observer(function GoodsPriceEditView(props: Props) {
  const { store, goods, canEdit } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const rule = store.rules.get(goods.key);
  if (!rule) return null;
  const { execType, execNum } = rule;
  const { isChoose, selectedGoodsItems } = store;
  const isDiscount = execType === ExecType.discount;
  const [cover] = goods.docId?.split(',') ?? [];
  const priced = goods as unknown as GoodsRow;
  const result = priceWith(rule, priced);
  const Field = isDiscount ? DiscountField : NumberField;

  function change(typed: number) {
    const num = ruleNumber(execType, typed);
    if (num === undefined) throw new Error(t(faultTexts[execType]));
    store.setRule(goods.key, { execType, execNum: num });
  }

  const content = (
    <>
      {isChoose ? <Tick isOn={selectedGoodsItems.has(goods)} /> : null}
      <KZImageView
        name={goods.name}
        style={styles.picture}
        source={getUrlFromAllByHeight.docURLWithWH(cover, PICTURE_SIZE, PICTURE_SIZE)}
        userInteractionEnabled={false}
      />
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={1}>
          {goods.name}
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {[goods.code, salePriceText(priced), priced.special === 1 && t('On special offer')]
            .filter(Boolean)
            .join('  ')}
        </Text>
        <View style={styles.rule}>
          {canEdit && !isChoose ? (
            <>
              <Touchable
                style={styles.kind}
                hitSlop={8}
                accessibilityRole="button"
                onPress={() =>
                  store.setRule(goods.key, {
                    execType: isDiscount ? ExecType.price : ExecType.discount,
                    execNum: undefined,
                  })
                }
              >
                <Text style={styles.kindText}>{`${t(isDiscount ? 'discount' : 'price')} ⇄`}</Text>
              </Touchable>
              <View style={styles.entry}>
                <Field
                  style={styles.field}
                  title={`${goods.name} ${t(isDiscount ? 'discount' : 'discountPrice')}`}
                  value={execNum}
                  onChange={change}
                />
              </View>
            </>
          ) : (
            <Text style={styles.number}>
              {isDiscount && execNum ? discountText(discountFrom('percent', execNum)) : execNum}
            </Text>
          )}
          {isDiscount ? null : <Text style={styles.number}>{stores.commonStore.curMoneyUnit}</Text>}
          {result === null ? <Text style={styles.noEffect}>{t('offerHasNoEffect')}</Text> : null}
          {typeof result === 'number' ? (
            <Text style={styles.result}>{moneyText(result)}</Text>
          ) : null}
        </View>
      </View>
    </>
  );
  if (isChoose) {
    return (
      <Touchable
        style={styles.row}
        accessibilityRole="checkbox"
        accessibilityLabel={goods.name}
        aria-checked={selectedGoodsItems.has(goods)}
        onPress={() => selectedGoodsItems.toggle(goods)}
      >
        {content}
      </Touchable>
    );
  }
  const row = <View style={styles.row}>{content}</View>;
  if (!canEdit) return row;
  const remove = {
    text: t('delete'),
    onPress: () => store.remove(goods),
  };
  return <SwipeRow rightActions={[remove]}>{row}</SwipeRow>;
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 110,
      paddingHorizontal: 20,
      paddingVertical: 8,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: 7 },
    texts: { flex: 1, gap: 6 },
    name: text.value,
    note: text.note,
    rule: { minHeight: 32, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
    kind: {
      paddingHorizontal: 8,
      paddingVertical: 4,
      borderRadius: 4,
      backgroundColor: colors.qk_secondaryFillColor,
    },
    kindText: text.note,
    entry: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    field: { width: 50, fontWeight: '600', color: colors.qk_primaryInfoColor },
    number: { ...text.note, fontWeight: '600', color: colors.qk_primaryInfoColor },
    noEffect: { ...text.note, marginLeft: 'auto' },
    result: {
      ...text.amount,
      marginLeft: 'auto',
    },
  });
}
