import { observer } from 'mobx-react-lite';
import { type Ref, useRef } from 'react';
import { StyleSheet, Text, type TextInput, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { mentionError } from '../../components/popup/mentionError';
import { Toast } from '../../components/popup/Toast';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { BillType } from '../BillType';
import { takesMinus } from '../editor/enteredNum';
import type { ColorSizeItem } from './ColorSizeItem';
import type { GroupGoodsSelectionStore } from './GroupGoodsSelectionStore';
import { QuantityHint } from './QuantityHint';
import { SizeEditorCell } from './SizeEditorCell';

const HIDDEN = '**';

const QUANTITY_STEPS: Partial<Record<BillType, ShownStep>> = {
  [BillType.SALE]: 'createSalesBillAddGoods2',
  [BillType.PURCHASE]: 'createPurBackBillSelGoodsMinus',
};

/** The quantities of the chosen colours by size. */
export const SizeRows = observer(function SizeRows({ store }: { store: GroupGoodsSelectionStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const fields = useRef(new Map<number, TextInput | null>());
  const { billStore, showSizeItems, selectedColors } = store;
  const isDisabled = !selectedColors.length;

  const focusSize = (index: number) => () => fields.current.get(showSizeItems[index]?.ID)?.focus();

  return (
    <View style={styles.sizes}>
      <View style={styles.header}>
        <Text style={[styles.title, store.lacksColor && styles.missing]}>
          {isDisabled ? t('chooseColorFirst') : stores.commonStore.spec2.name}
        </Text>
        {showSizeItems.length > 1 ? (
          <NumberField
            title={t('allSizes')}
            placeholder={t('allSizesShort')}
            style={[styles.all, isDisabled && styles.disabled]}
            unit={store.item.goodsItem.unitName}
            editable={!isDisabled}
            negativeEnable={takesMinus(billStore)}
            onType={(num) => store.typeNum(num)}
            onClear={() => store.endTyping()}
            onChange={(num) => store.updateDetailItems(num)}
            onSubmitEditing={focusSize(0)}
          />
        ) : null}
      </View>
      {showSizeItems.map((size, index) => (
        <SizeRow
          key={size.ID}
          ref={(field) => {
            fields.current.set(size.ID, field);
          }}
          size={size}
          isFirst={!index}
          store={store}
          onSubmit={focusSize(index + 1)}
        />
      ))}
      <QuantityHint bill={billStore} />
    </View>
  );
});

interface SizeRowProps {
  size: ColorSizeItem;
  isFirst: boolean;
  store: GroupGoodsSelectionStore;
  onSubmit: () => void;
  ref: Ref<TextInput>;
}

/** Reads its own figures, so that an entry draws one row anew and not all of them. */
const SizeRow = observer(function SizeRow({ size, isFirst, store, onSubmit, ref }: SizeRowProps) {
  const { billStore, item } = store;

  function step(num: number) {
    if (store.selectedColors.length) {
      store.addDetailItems(num, size).catch(mentionError);
      return;
    }
    store.askForColor();
    Toast.show(t('chooseColorFirst'));
  }

  return (
    <SizeEditorCell
      ref={ref}
      size={size.name}
      num={store.sizeNum(size)}
      nums={store.sizeNums(size)}
      stock={
        item.goodsItem.isServGoods ? undefined : billStore.showInv ? HIDDEN : store.sizeStock(size)
      }
      counted={store.sizeCounted(size)}
      unit={item.goodsItem.unitName}
      disabled={!store.selectedColors.length}
      enableNegative={takesMinus(billStore)}
      enableGift={store.enableGift}
      isFill={store.isBoughtAgain(size)}
      onType={(num) => store.typeNum(num, size)}
      onClear={() => store.endTyping()}
      onValueChange={(num) => store.updateDetailItems(num, size)}
      onValueStepped={step}
      onDeletePress={() => store.deleteDetailItems(size)}
      onAddGift={() => store.addGifts(size).catch(mentionError)}
      onSubmit={onSubmit}
      taskStepKey={isFirst ? QUANTITY_STEPS[billStore.billType] : undefined}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sizes: { marginTop: 9 },
    header: {
      height: 44 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 15 * ScreenScale.marginScale(),
      borderBottomWidth: 1,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.body, flex: 1 },
    missing: { color: colors.qk_redColor },
    // Above the fields of the sizes.
    all: { width: 64, height: '100%', marginRight: 93 },
    disabled: { opacity: 0.35 },
  });
}
