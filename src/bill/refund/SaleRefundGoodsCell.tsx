import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { Tick } from '../../components/icons/Tick';
import { GoodsKZImageView } from '../../components/picture/GoodsKZImageView';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { divide, minus, plus } from '../../core/numbers/DecimalMath';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { variantText } from '../../core/texts/variantText';
import type { BillFullLine } from '../details/BillFullRecord';
import { isGiftLine } from '../giftLine';
import { leftOf } from './SalesBillRefundInfoStore';
import type { SalesBillRefundSomeStore } from './SalesBillRefundSomeStore';

interface Props {
  item: BillFullLine;
  store: SalesBillRefundSomeStore;
  pieces?: TextKey;
  /** Whoever takes goods back for the first time is shown there how. */
  isFirst?: boolean;
}

/** A line that can come back, with how many pieces do. */
export const SaleRefundGoodsCell = observer(function SaleRefundGoodsCell(props: Props) {
  const { item, store, pieces, isFirst } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isChosen = store.ticked.has(item);
  const num = store.refundItems.get(item.id) ?? 0;
  const left = leftOf(item);
  const change = (value: number) => store.refundNumChange(item, value);
  const step = (name: 'minus' | 'plus', value: number) => (
    <Touchable
      hitSlop={8}
      style={styles.step}
      accessibilityRole="button"
      accessibilityLabel={t(name === 'plus' ? 'onePieceMore' : 'onePieceLess')}
      disabled={value <= 0 || value > left}
      onPress={() => change(value)}
    >
      <Text style={[styles.stepText, (value <= 0 || value > left) && styles.off]}>
        {name === 'plus' ? '+' : '−'}
      </Text>
    </Touchable>
  );
  return (
    <NewbieTaskWrapper
      taskStepKey={isFirst && !isChosen ? 'createSalesBackBillSelGoods' : undefined}
    >
      <TouchableOpacity
        style={styles.card}
        accessibilityRole="checkbox"
        aria-checked={isChosen}
        onPress={() => store.ticked.toggle(item)}
      >
        <Tick isOn={isChosen} />
        <GoodsKZImageView
          name={item.dresName}
          source={getUrlFromAllByHeight.getCoverFormDocVxCaption(item.vxDocCaptions?.docId)}
          shopSpuFlag={item.shopSpuFlag}
          style={styles.picture}
        />
        <View style={styles.main}>
          <Text style={styles.name} numberOfLines={1}>
            {item.dresName}
          </Text>
          <Text style={styles.note} numberOfLines={2}>
            {variantText(item.vxCaption?.colorId, item.vxCaption?.sizeId, item.dresCode)}
          </Text>
          <View style={styles.terms}>
            {isGiftLine(item) ? (
              <Text style={[styles.highlight, styles.gift]}>{t('gift')}</Text>
            ) : item.moneyForReturn === undefined ? null : (
              <Text style={styles.highlight}>{moneyText(divide(item.moneyForReturn, left))}</Text>
            )}
            <Text style={styles.highlight}>
              {pieces ? t(pieces, { n: item.num }) : t('canReturnNum', { n: left })}
            </Text>
            {pieces && item.returnNum ? (
              <Text style={styles.highlight}>{t('hasReturnedNum', { n: item.returnNum })}</Text>
            ) : null}
          </View>
        </View>
        <NewbieTaskWrapper
          style={styles.editor}
          taskStepKey={isFirst && isChosen ? 'createSalesBackBillAdjustReturnNum' : undefined}
        >
          {step('minus', minus(num, 1))}
          <NumberField
            title={t('num')}
            value={num}
            unit={item.vxCaption?.unit}
            emptyToZero
            onType={(typed) => store.ticked.type(item, typed)}
            onChange={change}
            style={styles.num}
          />
          {step('plus', plus(num, 1))}
        </NewbieTaskWrapper>
      </TouchableOpacity>
    </NewbieTaskWrapper>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    // With enlarged letters the number stands below.
    card: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: 10,
      marginHorizontal: 12,
      marginTop: 8,
      padding: 10,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 60, height: 60, borderRadius: 8 },
    main: { flexGrow: 1, flexShrink: 1, flexBasis: 100, gap: 3 },
    name: text.value,
    note: text.note,
    terms: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 8 },
    highlight: { ...text.note, fontWeight: '600', color: colors.qk_primaryInfoColor },
    gift: { color: colors.qk_orangeColor },
    editor: { flexDirection: 'row', alignItems: 'center', gap: 4, marginLeft: 'auto' },
    step: { width: 26, height: 32, alignItems: 'center', justifyContent: 'center' },
    stepText: { ...text.title, color: colors.qk_primaryColor },
    off: { color: colors.qk_quaternaryInfoColor },
    num: { width: 44 },
  });
}
