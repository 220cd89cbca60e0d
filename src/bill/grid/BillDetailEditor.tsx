import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, type TextInput, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { DiscountField } from '../../components/form/DiscountField';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { NumberField } from '../../components/form/NumberField';
import { Stepper } from '../../components/form/Stepper';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { BillFooterBar } from '../../components/picker/BillFooterBar';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { round } from '../../core/numbers/DecimalMath';
import { discountFrom, discountIn } from '../../core/numbers/discount';
import { stepped } from '../../core/numbers/stepped';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { specsTitle } from '../../goods/editor/specsTitle';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { leaveCodesToBill } from '../../platform/codeFreeFields';
import { billKind } from '../billKinds';
import type { BillDetailItem } from '../editor/BillDetailItem';
import { shownNum, takesMinus } from '../editor/enteredNum';
import { useEntryPage } from '../editorPage/useEntryPage';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { BuyRecordsButton } from '../goodsRecords/BuyRecordsButton';
import { BillDetailEditorStore, type TypedLine } from './BillDetailEditorStore';
import { confirmReturn } from './confirmReturn';
import { mayEditPrice, seesPrice } from './goodsPrice';
import { HeldPriceHint } from './HeldPriceHint';
import { QuantityHint } from './QuantityHint';
import { SPUGoodsView } from './SPUGoodsView';
import { SpecRow } from './SpecRow';

interface Params {
  /** The editor of the bill that the line stands on. */
  store: PickerEditorStore;
  item: BillDetailItem;
  /** "none" on bills that don't deal with money. */
  priceType?: string;
  isMoveGoods?: boolean;
  typed?: TypedLine;
}

/** Edits one line of a bill. */
export const BillDetailEditor = observer(function BillDetailEditor(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { store: billStore, item: line, priceType, ...options } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new BillDetailEditorStore(line, billStore, options));
  const { item } = store;
  const priceField = useRef<TextInput>(null);
  /** The discount that is being typed: the price above it follows. */
  const [typedDiscount, setTypedDiscount] = useState<number>();
  /** The price that is being typed: the discount below it follows. */
  const [typedPrice, setTypedPrice] = useState<number>();
  const { goodsItem, num, price, realPrice, rem } = item;
  const shownPrice =
    typedDiscount === undefined ? realPrice : item.priceAt(discountFrom('percent', typedDiscount));
  const isPriceShown = !item.isGift && seesPrice(billStore, goodsItem, priceType);
  const isPriceEditable = mayEditPrice(billStore, goodsItem, num);

  useEffect(() => {
    store.load(priceType);
    store.addObs();
    return () => store.removeObs();
  }, [store, priceType]);

  const changeNum = (to: number) => store.updateNum(to, confirmReturn);

  const commit = () => store.save();
  const close = useEntryPage({
    navigation,
    route,
    bill: billStore,
    hasEntries: () => store.hasChanges,
    commit,
    draft() {
      const { store: _bill, item: _line, ...params } = route.params;
      const { key, isGift } = line;
      const { isPriced } = item;
      const typed = { goodsItem, num, price, realPrice, isPriced, rem };
      return { params: { ...params, typed }, line: { key, isGift } };
    },
  });

  /** What is chosen there comes beside this line. */
  function openStyle() {
    const { item: _line, typed: _typed, ...params } = route.params;
    const style = billStore.newStyle(goodsItem);
    if (goodsItem.priceBySku) {
      navigation.navigate('DiffPriceGroupGoodsSelScreen', { store: billStore, SPUItem: style });
    } else {
      navigation.navigate('GroupGoodsSelectionScreen', { ...params, item: style });
    }
  }

  async function save() {
    try {
      await commit();
      close();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('editLine')} />
      <KeyboardAwareScrollView
        bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}
        style={styles.content}
        keyboardShouldPersistTaps="handled"
      >
        <View style={styles.goods}>
          <SPUGoodsView
            billStore={billStore}
            goodsItem={goodsItem}
            price={price}
            stockNum={goodsItem.stockNum}
            priceType={priceType}
          >
            <BuyRecordsButton billStore={billStore} goodsItem={goodsItem} />
          </SPUGoodsView>
        </View>
        <SpecRow store={store} spec="color" />
        <SpecRow store={store} spec="size" />
        <Row title={item.isGift ? t('gift') : t('quantity')}>
          <NumberField
            title={t('quantity')}
            style={styles.input}
            value={shownNum(billStore, num)}
            unit={goodsItem.unitName}
            negativeEnable={takesMinus(billStore)}
            emptyToZero
            onChange={changeNum}
          />
          <Stepper
            style={styles.stepper}
            title={t('quantity')}
            num={num}
            onValueChange={(step) =>
              changeNum(stepped(shownNum(billStore, store.item.num), step)).catch((error: Error) =>
                Toast.show(error.message),
              )
            }
          />
        </Row>
        {item.isGift ? null : <QuantityHint bill={billStore} />}
        {isPriceShown ? (
          <Row title={t('unitPrice')} onTitlePress={() => priceField.current?.focus()}>
            <NumberField
              ref={priceField}
              title={t('unitPrice')}
              style={styles.input}
              value={round(shownPrice, stores.commonStore.priceScale)}
              isMoney
              takesSame
              editable={isPriceEditable}
              onType={setTypedPrice}
              onBlur={() => setTypedPrice(undefined)}
              onChange={(typed) => {
                setTypedPrice(undefined);
                store.updatePrice(typed);
              }}
            />
          </Row>
        ) : null}
        {isPriceShown && billKind(billStore.billType).isSold ? (
          <Row title={t('discount')}>
            <DiscountField
              title={t('discountPercent')}
              style={styles.input}
              value={discountIn('percent', item.discountAt(typedPrice ?? realPrice))}
              price={price}
              onType={setTypedDiscount}
              editable={isPriceEditable}
              onChange={(percent) => store.updateDiscount(discountFrom('percent', percent))}
              onEntry={(entry) => store.entries.add(entry)}
            />
          </Row>
        ) : null}
        {isPriceShown ? <HeldPriceHint bill={billStore} goodsItem={goodsItem} num={num} /> : null}
        <FormEditorCell
          title={t('remark')}
          placeholder={t(billKind(billStore.billType).isSold ? 'remarkIsPrinted' : 'remark')}
          inputRef={leaveCodesToBill}
          value={rem}
          onValueChange={(text) => store.updateRem(text)}
        />
        {item.isGift || !comesInSeveral(goodsItem) ? null : (
          <>
            <SeparatorLine />
            <ListViewTextArrowCell
              title={t('addAnotherSpec', { specs: specsTitle() })}
              tapHandler={openStyle}
            />
          </>
        )}
      </KeyboardAwareScrollView>
      <BillFooterBar onConfirm={save} />
      <CustomKeyboardToolbar />
    </Page>
  );
});

const comesInSeveral = ({ colorIDs, sizeIDs }: GoodsItem) =>
  [colorIDs, sizeIDs].some((ids) => String(ids).includes(','));

interface RowProps {
  title: string;
  onTitlePress?: () => void;
  children: ReactNode;
}

function Row({ title, onTitlePress, children }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.title} onPress={onTitlePress}>
        {title}
      </Text>
      {children}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { flex: 1 },
    goods: { paddingVertical: 9 },
    row: {
      height: 44 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingLeft: 16,
      paddingRight: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.value, flex: 1 },
    input: { width: 90, height: '100%' },
    stepper: { marginLeft: 4 },
  });
}
