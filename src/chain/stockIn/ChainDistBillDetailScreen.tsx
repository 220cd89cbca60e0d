import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { endEditing } from '../../components/form/endEditing';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { useRenewal } from '../../components/list/useRenewal';
import { BillFooterBar } from '../../components/picker/BillFooterBar';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import { captioned } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { takeInText } from '../../purchase/ticket/takeInText';
import type { ChainDistBillDetailStore, StyleBlock } from './ChainDistBillDetailStore';
import { comesIn, type DistributionBill, type DistributionLine } from './DistributionBill';
import { distBillDetailStore } from './distBillDetailStore';
import { RepeatSpuView } from './RepeatSpuView';
import { StyleBlockView } from './StyleBlockView';
import { SumsTable } from './SumsTable';
import { WrDistBillDetailStore } from './WrDistBillDetailStore';

interface Params {
  bill: DistributionBill;
  isWr: boolean;
  /** The bill is in stock, and shown as it was taken in. */
  isWrPreview?: boolean;
}

/** One bill of the head office or a linked wholesaler, with what the shop decides before it takes it in. */
export const ChainDistBillDetailScreen = observer(function ChainDistBillDetailScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { bill, isWr, isWrPreview } = route.params;
  const [store] = useState(() => distBillDetailStore(bill, { isWr, isWrPreview }));
  // The pages that follow have what was entered here, and may close all of them.
  const hasChanges = () => store.isTouched && navigation.isFocused();
  const leave = useUnsavedWork({ navigation, route, hasChanges });
  const { read, emptiness, isRefreshing } = useReading(() => store.loadDistBillDetail());

  const renew = useRenewal(() => store.loadDistBillDetail());

  useEffect(() => {
    // It is in stock, or its sender has changed it meanwhile.
    return EventBus.on(EventTypes.SYNC_CHAIN_BILL, renew);
  }, [renew]);

  async function goOn() {
    await endEditing();
    if (store.undecidedCodes.length) Toast.show(t('decideOnCodes'));
    else navigation.navigate('ChainPurchaseScreen', store.stockInParams);
  }

  function editPrices({ chainSpuId, first }: StyleBlock) {
    navigation.navigate('ChainGoodsStockInPriceEditorScreen', {
      injectData: store.pricesOf(chainSpuId),
      provider: store.suppItem,
      purPrice: first.price,
      onConfirm: (prices: Record<string, number | undefined>) =>
        store.setPrices(chainSpuId, prices),
    });
  }

  /** The head office settles with its shops by what it has sent. */
  const counterOf = (line: DistributionLine) =>
    store instanceof WrDistBillDetailStore && store.mayCount(line)
      ? (num: number) => store.count(line, num)
      : undefined;

  const isPreview = isWrPreview || store.isDone;
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={bill.billNo} onLeftClickHandler={leave} />
      <DuoContentSafeAreaView>
        {store.isLoaded ? (
          <>
            <SearchView
              hint={t('searchByCodeName')}
              onTextChange={(text) => {
                store.setSearchToken(text);
                store.searchDistBillLines();
              }}
            />
            <FlatList
              data={store.blocks}
              extraData={store.spuPrices}
              keyExtractor={({ chainSpuId }) => String(chainSpuId)}
              keyboardShouldPersistTaps="handled"
              refreshing={isRefreshing}
              onRefresh={read}
              ListHeaderComponent={<Head store={store} isPreview={isPreview} {...props} />}
              renderItem={({ item }) => (
                <StyleBlockView
                  block={item}
                  prices={store.pricesOf(item.chainSpuId)}
                  counterOf={isPreview ? undefined : counterOf}
                  onEditPrices={
                    !isPreview && store.mayPrice(item.chainSpuId)
                      ? () => editPrices(item)
                      : undefined
                  }
                />
              )}
            />
            <Foot store={store} isPreview={isPreview} navigation={navigation} onGoOn={goOn} />
          </>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface PartProps extends Pick<ScreenProps, 'navigation'> {
  store: ChainDistBillDetailStore;
  isPreview: boolean;
}

const Head = observer(function Head({ store, isPreview, navigation }: PartProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { suppItem, proDate, codeRepeatMap } = store;
  return (
    <View>
      <View style={styles.head}>
        <Text style={styles.name}>{captioned(t('provider'), suppItem?.suppName ?? '')}</Text>
        <Text style={styles.note}>{captioned(t('titleDate'), DateUtl.dateText(proDate))}</Text>
      </View>
      {store instanceof WrDistBillDetailStore && store.searchDetails.some(comesIn) && !isPreview ? (
        <>
          <SeparatorLine />
          <FormSwitchCell
            title={t('multiShopSync')}
            value={Boolean(store.wrIsPublic)}
            onValueChange={(isOn) => store.updateWrIsPublic(isOn)}
          />
          <SeparatorLine />
          <FormSwitchCell
            title={t('useProviderCode')}
            value={store.wrUseProviderBarCode}
            onValueChange={(isOn) => store.updateWrUseProviderBarcodeState(isOn)}
          />
        </>
      ) : null}
      <SumsTable sums={store.sums} />
      {codeRepeatMap.size && !isPreview ? (
        <RepeatSpuView store={store} navigation={navigation} />
      ) : null}
    </View>
  );
});

/** The way on; without lines there is none. */
const Foot = observer(function Foot(props: PartProps & { onGoOn: () => void }) {
  const { store, isPreview, navigation, onGoOn } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { purBillId } = store.main ?? store.bill;
  if (isPreview) {
    if (!purBillId) return null;
    const open = () => navigation.navigate('PurchaseDetailsScreen', { billId: purBillId });
    return <BillFooterBar confirmTitle={t('showPurchase')} onConfirm={open} />;
  }
  if (!store.details.length) return null;
  const { totalNum = 0 } = store.main ?? {};
  return (
    <BillFooterBar confirmTitle={t(takeInText(totalNum < 0))} onConfirm={onGoOn}>
      <Text style={styles.total}>{`${t('total')}${piecesText(totalNum)}`}</Text>
    </BillFooterBar>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    head: {
      height: 70,
      justifyContent: 'center',
      gap: 6,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: text.name,
    note: text.note,
    total: { ...text.body, marginLeft: 16 },
  });
}
