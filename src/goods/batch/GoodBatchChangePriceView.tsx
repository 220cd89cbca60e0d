import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { TabsView } from '../../components/filter/TabsView';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormScroll } from '../../components/form/FormScroll';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SlideModal } from '../../components/picker/SlideModal';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { times } from '../../core/numbers/DecimalMath';
import { percentText, shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { amountText } from '../../core/texts/moneyText';
import { spaced } from '../../core/texts/punctuation';
import { offerNewLabels } from '../list/offerNewLabels';
import { GoodsPropsAdjustApi } from '../props/GoodsPropsAdjustApi';
import { tellStarted, trackBatch } from './batchActions';
import {
  checkPriceModifyValid,
  checkProfitRate,
  GOODS_MODIFY_PRICE_TABS,
  GoodsBatchChangePriceMode,
  GoodsBatchChangePriceStore,
  GoodsBatchPriceTabMode,
  getVisibleRefreshPriceItems,
  mayBeDiscount,
  refreshPriceTabs,
} from './GoodsBatchChangePriceStore';
import type { BatchRange, GoodsBatchOptionsStore } from './GoodsBatchOptionsStore';

interface Props {
  store: GoodsBatchOptionsStore;
  range: BatchRange;
}

/** The sheet in which many goods get new prices. */
export const GoodBatchChangePriceView = {
  show: (props: Props) => SlideModal.show(<ChangePrice {...props} />, { slideModalType: 'bottom' }),
};

const { price, refresh } = GoodsBatchChangePriceMode;
const { batchadd, batchmul, profit, brand } = GoodsBatchPriceTabMode;

/** Names what becomes of a price. */
function askWhatIsMeant(num: string, price: number) {
  return new Promise<'discount' | 'factor' | undefined>((resolve) => {
    const isEither = mayBeDiscount(num);
    const buttons = [
      { text: t('cancel'), onPress: () => resolve(undefined) },
      ...(isEither
        ? [{ text: t('factorAsDiscount', { num }), onPress: () => resolve('discount') }]
        : []),
      {
        text: isEither ? t('factorAsTyped', { num }) : t('confirm'),
        onPress: () => resolve('factor'),
      },
    ];
    const onSuppressed = () => resolve(undefined);
    const message = t('isFactorMeant', {
      num: shortFigure(num),
      before: amountText(price),
      after: amountText(times(price, num)),
    });
    AppAlert.alert(t('hint'), message, buttons, { onSuppressed });
  });
}

const ChangePrice = observer(function ChangePrice({ store, range }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const [change] = useState(() => new GoodsBatchChangePriceStore(range.spuRange));
  useEffect(() => {
    change.loadPriceList().catch(showError);
  }, [change]);

  async function submit(ruledKey?: string) {
    endEditing();
    if (!ruledKey && !change.hasInput) {
      Toast.show(t('pleaseInputNumber'));
      return;
    }
    for (const factor of ruledKey ? [] : change.doubtfulFactors) {
      const meant = await askWhatIsMeant(factor.inputValue, store.priceLike(factor.codeValue));
      if (!meant) return;
      if (meant === 'discount') change.takeAsDiscount(factor);
    }
    try {
      trackBatch('changePrice');
      // With their new prices the list may no longer find them. Those of a whole shop take a while: no price waits for them.
      const goods = store.idsOf(range).catch(() => []);
      await withLoading(() =>
        store.run(change.form(ruledKey), GoodsPropsAdjustApi.adjustPriceBatchByWhere),
      );
      await SlideModal.hide();
      tellStarted('adjustPriStartTip', store.option.records);
      goods.then(offerNewLabels);
    } catch (error) {
      showError(error);
    }
  }

  async function refreshRates() {
    endEditing();
    const message = t('confirmRefreshPrice');
    // Without a rate there is nothing to ask.
    const isSure = !change.hasInput || (await asyncConfirmAlert({ message, showCancelBtn: true }));
    if (isSure) await submit();
  }

  async function refreshPrice(key: string, priceType: string) {
    const message = t('sureRefreshPrice', { priceType });
    const title = t('alertNoticeTitle');
    if (await asyncConfirmAlert({ title, message, showCancelBtn: true })) await submit(key);
  }

  const modes = [
    { mode: price, title: t('batchChangePrice') },
    ...(refreshPriceTabs().length ? [{ mode: refresh, title: t('recalculatePrices') }] : []),
  ];
  const tabs = change.mode === price ? GOODS_MODIFY_PRICE_TABS : refreshPriceTabs();
  const way = change.priceTabMode;
  const isRate = way === profit;
  return (
    <View style={[styles.sheet, { maxHeight: height * 0.85, paddingBottom: bottom + 12 }]}>
      <View style={styles.head}>
        {modes.map(({ mode, title }) => (
          <TouchableOpacity
            key={mode}
            style={styles.mode}
            accessibilityRole="tab"
            aria-selected={change.mode === mode}
            onPress={() => change.setMode(mode)}
          >
            <Text style={[styles.title, change.mode === mode && styles.active]}>{title}</Text>
          </TouchableOpacity>
        ))}
        <View style={styles.space} />
        <TouchableOpacity
          style={styles.mode}
          accessibilityRole="button"
          onPress={() => SlideModal.hide()}
        >
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </TouchableOpacity>
      </View>
      <TabsView
        items={tabs.map((tab) => ({ ...tab, item: { title: t(tab.title) } }))}
        activeItemIndex={tabs.findIndex(({ typeid }) => typeid === way)}
        onTabItemClick={(_index, { typeid }) => change.setPriceTabMode(typeid)}
      />
      <FormScroll>
        {way === brand
          ? getVisibleRefreshPriceItems(undefined, way).map(({ key, title }) => (
              <ListViewTextArrowCell
                key={key}
                title={title}
                value={t('recalculatePrices')}
                tapHandler={() => refreshPrice(key, title)}
              />
            ))
          : change.prices.map(({ codeValue, codeName, inputValue }) => (
              <FormEditorCell
                key={`${way} ${codeValue}`}
                type="num"
                negativeEnable={way === batchadd}
                title={isRate ? spaced(codeName, t('profitRate')) : codeName}
                placeholder={
                  way === batchmul ? `${shortFigure(1.08)} = +${percentText(8)}` : t('pleaseInput')
                }
                valSubfix={isRate ? ' %' : undefined}
                value={isRate && inputValue ? times(inputValue, 100) : inputValue}
                onValueChangeCheck={(text) =>
                  isRate ? checkProfitRate(text) : checkPriceModifyValid(text, way)
                }
                onValueChange={(text) => change.setPriceInputValue(codeValue, text)}
              />
            ))}
        <Text style={styles.note}>
          {t(isRate ? 'profitRateNote' : way === brand ? 'priceRulesNote' : 'emptyPricesStay')}
        </Text>
      </FormScroll>
      {way === brand ? null : (
        <ConfirmButton
          style={styles.button}
          text={t('confirm')}
          onClick={() => (isRate ? refreshRates() : submit())}
        />
      )}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      width: '100%',
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', height: 48, paddingHorizontal: 4 },
    mode: { justifyContent: 'center', paddingHorizontal: 12 },
    title: text.heading,
    active: { color: colors.qk_primaryColor },
    space: { flex: 1 },
    cancel: text.note,
    note: { ...text.caption, margin: 16 },
    button: { marginHorizontal: 16 },
  });
}
