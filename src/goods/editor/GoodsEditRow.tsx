import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { DiscountCell } from '../../components/form/DiscountCell';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { RemarkView } from '../../components/form/RemarkView';
import { DatePicker } from '../../components/picker/DatePicker';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { discountFrom } from '../../core/numbers/discount';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { fieldHint, listed } from '../../core/texts/punctuation';
import { partFault } from '../../core/texts/writtenDiscount';
import { BarCodeEditItem } from './BarCodeEditItem';
import { DeletedSkusNotice } from './DeletedSkusNotice';
import type { GoodsChoosers } from './GoodsChoosers';
import type { GoodsEditStore } from './GoodsEditStore';
import type { EditUIType, GoodsItemConfigModel } from './GoodsItemConfigModel';
import type { GoodsSaveFlow } from './GoodsSaveFlow';
import { skusOf } from './goodsForm';
import { GoodsPicturesRow } from './images/GoodsPicturesRow';
import { checkNumber, takenNumber } from './rowNumbers';
import { ShareGoodsSwitch } from './ShareGoodsSwitch';
import { skuKey } from './skuKey';

export interface GoodsEditRowProps {
  item: GoodsItemConfigModel;
  store: GoodsEditStore;
  choosers: GoodsChoosers;
  flow: GoodsSaveFlow;
}

const PictureRow = observer(({ item, store }: GoodsEditRowProps) => (
  <GoodsPicturesRow pictures={store.pictures} editable={item.editEnable} />
));

const isPrice = (key: string) => /price/i.test(key);

const InputRow = observer(function InputRow({ item, store }: GoodsEditRowProps) {
  const { key, title, editEnable, type, unit } = item;
  const shown = store.getPropertyShowValue(key);
  // Goods without a discount may have a 0.
  const value = key === 'discount' ? shown || '' : shown;
  const isDiscount = key === 'discount';
  const Cell = isDiscount ? DiscountCell : FormEditorCell;
  if (!editEnable) {
    const isAmount = isPrice(key) && NumberUtl.isNumber(value);
    const text = isAmount ? moneyText(Number(value)) : value;
    return <Cell readOnly title={title} value={text} valSubfix={unit} />;
  }

  function take(text: string) {
    if (type !== 'num') {
      store.changeProperty(key, text);
      return;
    }
    const number = takenNumber(text, item);
    // Goods keep the share of the price that remains.
    if (key === 'tagPrice') store.changeTagPrice(number);
    else if (key === 'discount' && number !== undefined) {
      store.changeProperty(key, discountFrom('percent', number), number);
    } else store.changeProperty(key, number);
    store.prices.commonCalPrice(key, number, store.handBack.isScan);
  }

  return (
    <Cell
      title={title}
      required={item.isRequire}
      hintMessage={item.hintMessage}
      type={type}
      needRound
      isMoney={type === 'num' && isPrice(key)}
      value={value}
      valSubfix={unit}
      placeholder={fieldHint(title)}
      maxLength={item.characterLengthLimit}
      onValueChangeCheck={(text) => {
        if (key === 'discount') return partFault(text);
        return type === 'num' ? checkNumber(text, item) : undefined;
      }}
      onValueChange={take}
      {...(!isDiscount && {
        onType: (text: string) =>
          store.noteTyped(key, type === 'num' ? takenNumber(text, item) : text),
      })}
    />
  );
});

const SwitchRow = observer(function SwitchRow({ item, store, flow }: GoodsEditRowProps) {
  const { key, title, hintMessage, editEnable: editable } = item;
  const isSkuPrices = key === 'priceBySku';
  const hasSkus = store.hasColorSize && store.colors.length > 0 && store.sizes.length > 0;
  const value = isSkuPrices ? store.hasSkuPrices : Boolean(store.getPropertyFormValue(key));

  function change(next: boolean) {
    // They stand further down.
    if (isSkuPrices && !hasSkus) return Toast.show(t('pleaseCompleteSpec'));
    if (key === 'enableColorSize') store.clearSkuInvWarnings();
    if (key === 'isPublic' && store.type === 'edit') flow.isChangePublic = true;
    store.changeProperty(key, next);
  }

  if (key === 'isPublic') {
    return <ShareGoodsSwitch editable={editable} value={value} onValueChange={change} />;
  }
  return (
    <FormSwitchCell
      title={title}
      hintMessage={hintMessage}
      editable={editable}
      value={value}
      onValueChange={change}
    />
  );
});

const ChoiceRow = observer(function ChoiceRow({ item, store, choosers }: GoodsEditRowProps) {
  const { key, title, editEnable } = item;
  // Goods without a unit of their own are counted in the shop's usual one.
  const placeholders: Record<string, string> = { prices: '', unit: stores.goodPropsStore.defUnit };
  return (
    <FormEditorCell
      readOnly
      title={title}
      value={store.getPropertyShowValue(key)}
      placeholder={placeholders[key] ?? t('selectedHintPrefix')}
      onPress={editEnable ? choosers.onFormItemClick(key, title) : undefined}
    />
  );
});

const SpecsRow = observer(function SpecsRow({ item, store, choosers }: GoodsEditRowProps) {
  const { key, title, editEnable } = item;
  const chosen = key === 'sizeId' ? store.sizes : store.colors;
  return (
    <FormEditorCell
      readOnly
      title={title}
      value={listed(chosen.map(({ codeName, name }) => codeName || name))}
      placeholder={t('selectedHintPrefix')}
      onPress={editEnable ? choosers.onFormItemClick(key, title) : undefined}
    />
  );
});

const BarcodeRow = observer(function BarcodeRow({ item, store, choosers }: GoodsEditRowProps) {
  const { key, title, editEnable, characterLengthLimit } = item;
  const isCheck = store.type === 'check';
  if (key === 'bacodeGroup' && store.hasColorSize) {
    const count = skusOf(store).filter((sku) => store.barCodes.get(skuKey(sku))?.barcode).length;
    return (
      <FormEditorCell
        readOnly
        title={title}
        value={count || ''}
        placeholder={isCheck ? undefined : t('barcodeComesByItself')}
        onPress={editEnable ? choosers.onFormItemClick(key, title) : undefined}
      />
    );
  }
  const isNational = key === 'gbCode';
  return (
    <BarCodeEditItem
      title={title}
      value={isNational ? String(store.getPropertyShowValue(key) ?? '') : store.singleBarcode}
      readonly={!editEnable || isCheck}
      maxLength={characterLengthLimit}
      hint={t(isNational ? 'enterNationalBarcode' : 'pleaseInputCode')}
      onValueChange={(code) =>
        isNational ? store.setProperty(key, code) : store.setSingleBarcode(code)
      }
    />
  );
});

const StockRow = observer(function StockRow({ item, store, choosers }: GoodsEditRowProps) {
  const { key, title, editEnable } = item;
  const { type, hasColorSize, stockNum } = store;
  const mayCorrect = PermissionSvc.hasPermission(Features.goods.modifyInv);
  const isTyped =
    !hasColorSize && editEnable && (type === 'add' || (type === 'edit' && mayCorrect));
  return (
    <>
      {isTyped ? (
        <FormEditorCell
          title={title}
          type="num"
          isQuantity
          value={stockNum}
          placeholder={fieldHint(title)}
          onValueChangeCheck={(text) =>
            text === '' || NumberUtl.isNumber(text) ? undefined : t('inputNumberType')
          }
          onType={(text) => void store.stock.setSingle(text || 0)}
          onValueChange={(text) => {
            if (!store.stock.setSingle(text || 0)) Toast.show(t('inputNumberType'));
          }}
        />
      ) : (
        <FormEditorCell
          readOnly
          title={title}
          value={stockNum}
          onPress={editEnable && hasColorSize ? choosers.onFormItemClick(key, title) : undefined}
        />
      )}
      <DeletedSkusNotice store={store} />
    </>
  );
});

const WARNING_BOUNDS = ['invWarnMin', 'invWarnMax'] as const;

/** One pair of bounds for the whole style, or a page with a pair for each colour and size. */
const WarningRow = observer(function WarningRow({ item, store, choosers }: GoodsEditRowProps) {
  const { key, title, editEnable } = item;
  if (stores.commonStore.rofaInvWarningMode === '2') {
    const isCheck = store.type === 'check';
    const bounds = store.skuInvWarnings.flatMap(({ invWarningLower }) => invWarningLower || []);
    const leastAndMost = new Set([Math.min(...bounds), Math.max(...bounds)]);
    return (
      <FormEditorCell
        readOnly
        title={t('warnBelowEach')}
        value={bounds.length ? [...leastAndMost].join('–') : ''}
        placeholder={isCheck ? undefined : t('setting')}
        // Who only looks at the goods reads the bounds there.
        onPress={editEnable || isCheck ? choosers.onFormItemClick(key, title) : undefined}
      />
    );
  }
  return WARNING_BOUNDS.map((bound) => {
    const isLower = bound === 'invWarnMin';
    const other = store.getPropertyFormValue(isLower ? 'invWarnMax' : 'invWarnMin');

    function check(text: string) {
      const refusal = checkNumber(text, item);
      const number = takenNumber(text, item);
      if (refusal || number === undefined || !other) return refusal;
      if (isLower && number >= Number(other)) return t('setInvWarnMinError');
      return !isLower && number <= Number(other) ? t('setInvWarnMaxError') : undefined;
    }

    return (
      <FormEditorCell
        key={bound}
        title={t(isLower ? 'warnBelow' : 'warnAbove')}
        type="num"
        isQuantity
        readOnly={!editEnable}
        value={store.getPropertyShowValue(bound) || ''}
        placeholder={fieldHint(t('quantity'))}
        onValueChangeCheck={check}
        onValueChange={(text) => store.setProperty(bound, takenNumber(text, item))}
      />
    );
  });
});

const DateRow = observer(function DateRow({ item, store }: GoodsEditRowProps) {
  const { key, title, editEnable, hintMessage } = item;
  const value = store.getPropertyShowValue(key);
  const row = (
    <FormEditorCell
      readOnly
      title={title}
      value={DateUtl.dateText(value)}
      hintMessage={hintMessage}
      placeholder={t('selectedHintPrefix')}
    />
  );
  if (!editEnable) return row;
  return (
    <DatePicker
      value={value ? DateUtl.dateFromStr(value) : shopNow()}
      onOk={(date) => store.setProperty(key, DateUtl.dateStr(date))}
    >
      {row}
    </DatePicker>
  );
});

const GroupRow = observer(function GroupRow({ item, store }: GoodsEditRowProps) {
  const { key, title, editEnable } = item;
  const { spuGroups } = store;
  const chosen = store.getPropertyFormValue(key);
  const group = spuGroups.find(({ id }) => String(id) === String(chosen));

  async function choose() {
    const options = spuGroups.map(({ name }) => name);
    ActionSheet.showActionSheetWithOptions(
      { title: t('selGoodsGroup'), options, cancelText: t('cancel') },
      (index) => {
        if (index >= 0) store.setProperty(key, spuGroups[index].id);
      },
    );
  }

  return (
    <FormEditorCell
      readOnly
      title={title}
      value={group?.name ?? store.getPropertyShowValue(key)}
      placeholder={t('selectedHintPrefix')}
      onPress={editEnable ? choose : undefined}
    />
  );
});

const RemarkRow = observer(function RemarkRow({ item, store }: GoodsEditRowProps) {
  const { key, title, editEnable } = item;
  const styles = withPropsStyles(useTheme(), getStyles);
  const value = store.getPropertyShowValue(key);
  if (!editEnable) return <FormEditorCell readOnly title={title} value={value} />;
  return (
    <View>
      <Text style={styles.remarkTitle}>{title}</Text>
      <RemarkView
        value={String(value ?? '')}
        onChangeText={(text) => store.setProperty(key, text)}
      />
    </View>
  );
});

const ROWS: Partial<Record<EditUIType, React.ComponentType<GoodsEditRowProps>>> = {
  pictures: PictureRow,
  input: InputRow,
  switch: SwitchRow,
  choice: ChoiceRow,
  specs: SpecsRow,
  barcode: BarcodeRow,
  stock: StockRow,
  warning: WarningRow,
  date: DateRow,
  group: GroupRow,
  remark: RemarkRow,
};

/** A row of the goods editor, whatever kind it is of. */
export function GoodsEditRow(props: GoodsEditRowProps) {
  const Row = ROWS[props.item.uiType];
  return Row ? <Row {...props} /> : <View style={{ height: 10 }} />;
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    remarkTitle: {
      ...texts(theme).value,
      paddingHorizontal: 16,
      paddingTop: 12,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
  });
}
