import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { NoteLink } from '../../../components/form/NoteLink';
import { Touchable } from '../../../components/form/Touchable';
import { NewbieTaskWrapper } from '../../../components/guide/newbie/NewbieTaskWrapper';
import { IconFont } from '../../../components/icons/IconFont';
import { askDiscount } from '../../../components/popup/askDiscount';
import { DropdownMenu } from '../../../components/popup/DropdownMenu';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { discountIn } from '../../../core/numbers/discount';
import { stores } from '../../../core/stores';
import { shortFigure } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { piecesText } from '../../../core/texts/piecesText';
import { captioned } from '../../../core/texts/punctuation';
import { writtenPercent } from '../../../core/texts/writtenDiscount';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { FittingText } from '../../../platform/FittingText';
import type { SaleEditorStore } from '../SaleEditorStore';
import { billDiscount } from './billDiscount';
import { changePriceType } from './choosePriceType';
import { LastSaleOffer } from './LastSaleOffer';
import { MissedOffersNote } from './MissedOffersNote';
import { onSelectCoupons } from './onSelectCoupons';
import { onwardTitle } from './onwardTitle';
import { usablePriceTypes } from './usablePriceTypes';

interface Props {
  store: SaleEditorStore;
  onPay: () => void;
  onAddGoods?: () => void;
  /** Stands below the details of the savings, which then can't be opened again. */
  inFavor?: boolean;
}

/** The foot of a sale: prices, discount and coupons, what is due, and the way to its payment. */
export const SaleBillV2Footer = observer(function SaleBillV2Footer(props: Props) {
  const { store, onPay, onAddGoods, inFavor = false } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { agreedMoney } = store.favor;
  return (
    <View>
      <Tools store={store} />
      {store.onlyTakesBack && onAddGoods ? (
        <NoteLink text={t('exchangeNeedsGoods')} onPress={onAddGoods} />
      ) : null}
      {store.refundRefusal ? <NoteLink text={store.refundRefusal} isWarning /> : null}
      {inFavor ? null : <LastSaleOffer store={store} />}
      {store.isOrder && !inFavor ? <MissedOffersNote order={store} /> : null}
      {store.isRoundedApart ? <NoteLink text={t('pricesRoundedApart')} /> : null}
      {agreedMoney === undefined ? null : (
        <NoteLink text={captioned(t('eraseTo'), moneyText(agreedMoney))} isWarning />
      )}
      <View style={styles.sumBar}>
        <Sums store={store} onPay={onPay} inFavor={inFavor} />
        <NewbieTaskWrapper taskStepKey="createSalesBillToPay" isAbove>
          <ConfirmButton
            title={t(store.isReturn ? 'goRefunding' : onwardTitle(store))}
            style={styles.pay}
            isOutlined={store.onlyTakesBack}
            onPress={onPay}
          />
        </NewbieTaskWrapper>
      </View>
    </View>
  );
});

const Tools = observer(function Tools({ store }: Pick<Props, 'store'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const navigation = useNavigation() as ScreenProps['navigation'];
  const { discount, rateInField } = store;
  const isForNewGoods = rateInField === undefined && billDiscount.isForNewGoods(store);
  const caption = isForNewGoods ? 'newGoodsDiscountPercent' : 'billDiscountPercent';
  const percent = shortFigure(writtenPercent(discountIn('percent', rateInField ?? discount)));

  function enterDiscount() {
    askDiscount({
      title: t('billDiscount'),
      paid: billDiscount.percent(store),
      findFault: (paid) => billDiscount.check(store, paid),
      onConfirm: (paid) => billDiscount.change(store, paid),
    });
  }

  return (
    <View style={styles.tools}>
      {stores.commonStore.enableMultiplePrice ? (
        <DropdownMenu
          items={usablePriceTypes().map(({ codeValue, codeName }) => ({
            key: codeValue,
            title: codeName,
          }))}
          onOpen={() => store.tracking.trackSaleFeatureOpen('price_type', 'button')}
          onSelectItem={({ key }) => changePriceType(store, key)}
        >
          <ToolTitle title={store.billPriceType.name} />
        </DropdownMenu>
      ) : null}
      <TouchableOpacity accessibilityRole="button" onPress={enterDiscount}>
        <ToolTitle title={t(caption, { percent })} />
      </TouchableOpacity>
      {store.promotions.hasCoupons ? (
        <TouchableOpacity
          style={styles.coupons}
          accessibilityRole="button"
          onPress={() => onSelectCoupons({ store, navigation })}
        >
          <ToolTitle title={store.promotions.couponTitle} />
        </TouchableOpacity>
      ) : null}
    </View>
  );
});

function ToolTitle({ title }: { title: string }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.tool}>
      <Text style={styles.toolTitle} numberOfLines={1}>
        {title}
      </Text>
      <IconFont name="ic_arrow_10_up" size={10} color={colors.qk_secondaryInfoColor} />
    </View>
  );
}

const Sums = observer(function Sums({ store, onPay, inFavor }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { totalNum, isReturn, shownSums } = store;
  return (
    <View style={styles.sums}>
      <View style={[styles.sumLine, styles.wrapped]}>
        <Text style={styles.pieces}>{t('total') + piecesText(totalNum)}</Text>
        <FittingText style={styles.sum}>
          {t(isReturn ? '应退' : '应收')}
          <Text style={styles.due} testID="due">
            {` ${moneyText(shownSums.total)}`}
          </Text>
        </FittingText>
      </View>
      <Touchable
        style={styles.sumLine}
        hitSlop={{ left: 20, right: 20, bottom: 20 }}
        accessibilityRole="button"
        disabled={inFavor}
        onPress={() => navigation.navigate('FavorPreviewView', { store, onPay })}
      >
        <Text style={styles.favor}>{`${t('favor')} ${moneyText(shownSums.savings)}`}</Text>
        {inFavor ? null : (
          <>
            <Text style={styles.detail}>{t('detail')}</Text>
            <IconFont name="ic_arrow_10_up" size={10} color={colors.qk_tertiaryInfoColor} />
          </>
        )}
      </Touchable>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tools: {
      height: 44,
      flexDirection: 'row',
      gap: 15,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_primaryFillColor,
    },
    coupons: { flexShrink: 1 },
    tool: { height: 44, flexDirection: 'row', alignItems: 'center', gap: 4 },
    toolTitle: { ...text.body, flexShrink: 1, color: colors.qk_primaryInfoColor },
    sumBar: {
      minHeight: 56,
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sums: {
      flex: 1,
      alignSelf: 'stretch',
      justifyContent: 'space-evenly',
      paddingVertical: 4,
      paddingHorizontal: 16,
    },
    sumLine: { flexDirection: 'row', alignItems: 'baseline', columnGap: 8 },
    // On a narrow phone the sum has a line of its own.
    wrapped: { flexWrap: 'wrap' },
    // Only one of both shrinks: the sum would be measured for room that the other one takes then.
    pieces: { ...text.note, flexShrink: 0, color: colors.qk_secondaryInfoColor },
    sum: { ...text.note, flexShrink: 1, color: colors.qk_secondaryInfoColor },
    due: {
      ...text.title,
      fontWeight: '700',
    },
    favor: { ...text.caption, flexShrink: 0 },
    detail: { ...text.caption, flexShrink: 0 },
    pay: { width: 120, marginRight: 16 },
  });
}
