import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { IconFont } from '../../../components/icons/IconFont';
import type { IconName } from '../../../components/icons/IconFontSet';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/i18n';
import { billDiscount } from './billDiscount';
import { CustomerCell } from './CustomerCell';
import { choosePriceType } from './choosePriceType';
import { onScanCode } from './onScanCode';
import type { SaleEditorSession } from './SaleEditorSession';

interface Props {
  editor: SaleEditorSession;
}

/** Above the goods: who buys, at what discount, and the ways to put goods on the bill. */
export const SaleListHeader = observer(function SaleListHeader({ editor }: Props) {
  const { store } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.header}>
      <CustomerCell editor={editor} />
      <DiscountCell editor={editor} />
      {store.isOrder ? (
        <FormEditorCell
          title={t('priceType')}
          value={store.billPriceType.name}
          itemStyle={styles.cell}
          onPress={() => choosePriceType(store)}
        />
      ) : null}
      <View style={styles.buttons}>
        <GoodsButton icon="ic_scan" title={t('scanGoods')} onPress={() => onScanCode(store)} />
        <GoodsButton
          icon="jia"
          title={t('addGoods')}
          onPress={() => {
            store.tracking.trackSaleFeatureOpen('goods_add', 'browse');
            editor.openGoodsPicker();
          }}
        />
      </View>
    </View>
  );
});

const DiscountCell = observer(function DiscountCell({ editor }: Props) {
  const { store } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  const percent = billDiscount.percent(store);
  const check = (text: string) => {
    const errorMessage = billDiscount.check(store, text);
    return errorMessage ? { errorMessage, echoValue: percent } : undefined;
  };
  async function change(text: string) {
    if (await billDiscount.change(store, text)) return undefined;
    return { errorMessage: t('discountUnchanged'), echoValue: percent };
  }
  return (
    <FormEditorCell
      title={t('billDiscount')}
      type="num"
      valSubfix="%"
      value={percent}
      negativeEnable={false}
      clearShouldCheckVal
      itemStyle={styles.cell}
      valueStyle={styles.discount}
      showSeperator
      onValueChangeCheck={check}
      onValueChange={change}
    />
  );
});

interface ButtonProps {
  icon: IconName;
  title: string;
  onPress: () => void;
}

function GoodsButton({ icon, title, onPress }: ButtonProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable style={styles.button} accessibilityRole="button" onPress={onPress}>
      <IconFont name={icon} size={18} color={colors.qk_primaryColor} />
      <Text style={styles.buttonText}>{title}</Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    header: { backgroundColor: colors.qk_secondaryBackgroundColor },
    cell: { paddingLeft: 12, paddingRight: 12 },
    discount: { fontSize: ScreenScale.fontSize(16) },
    buttons: { flexDirection: 'row', gap: 12, padding: 12 },
    button: {
      flex: 1,
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
      borderRadius: 22,
      borderWidth: 1,
      borderColor: colors.qk_primaryColor,
    },
    buttonText: { ...text.link, fontWeight: '500' },
  });
}
