/*
 * Lets the user settle each style whose code is taken in the shop. The rows come from the store's
 * codeRepeatMap and the choice made so far from its codeRepeatStrategy, both looked up by code.
 * Whichever action is used, it ends in store.decide, either with goods to bind to or with another
 * code; as the row observes the store, its note then changes from conflict to decision.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import type { EditedGoods } from '../../goods/editor/GoodsHandBack';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ChainDistBillDetailStore } from './ChainDistBillDetailStore';
import type { RepeatedStyle } from './DistributionBill';
import { pricesIn } from './salePriceTypes';

interface Props extends Pick<ScreenProps, 'navigation'> {
  store: ChainDistBillDetailStore;
}

/** Styles whose codes the shop uses for other goods: each is the same as these, or gets another code. */
export const RepeatSpuView = observer(function RepeatSpuView({ store, navigation }: Props) {
  // The map is spread into pairs of code and style. The code is unique there and so serves as the
  // key.
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.list}>
      {[...store.codeRepeatMap].map(([code, style]) => (
        <RepeatedRow key={code} code={code} style={style} store={store} navigation={navigation} />
      ))}
    </View>
  );
});

/** The editor gets the goods as the upstream has them, and gives back the shop's own. */
function editAsNew({ chainSpuId, dresCode }: RepeatedStyle, { store, navigation }: Props) {
  if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.add)) return;
  // A style has a line for each colour and size, and the editor needs them all: for barcodes, sku
  // ids and quantities.
  const lines = store.details.filter((line) => line.chainSpuId === chainSpuId);
  const barcodes = lines.map(({ colorId, sizeId, barcode }) => ({ colorId, sizeId, barcode }));
  // The first line's price stands for the whole style, so the style must have at least one line in
  // the store.
  const [{ price: purPrice }] = lines;
  // In pricesData purPrice comes after the spread, so it wins over one of the same name. The sku
  // ids travel as one text: 7 and 8 become "7,8".
  navigation.navigate('GoodsEditScreen', {
    type: 'add',
    isWrStockInDetail: true,
    chainSpuId,
    chainUniCode: store.bill.chainUniCode,
    chainSkuIds: lines.map(({ chainSkuId }) => chainSkuId).join(),
    suppId: store.suppItem?.suppId,
    purPrice,
    pricesData: { ...store.newPricesOf(chainSpuId), purPrice },
    wrSpuBarcodes: barcodes,
    skuSizeAndColorItems: lines.map(({ colorId, color, sizeId, size, num }) => ({
      colorId,
      color,
      sizeId,
      size,
      num,
    })),
    // The saved goods are bound like goods the shop already had. The decision is filed under the
    // clashing dresCode, whatever code the goods were saved with, and the rest of the goods
    // supplies the sale prices.
    onAddSuccess({ goodsId, ...goods }: EditedGoods) {
      navigationRef.pop();
      store.decide(dresCode, { type: 'bind', tenantSpuId: goodsId }, pricesIn(goods));
    },
  });
}

const RepeatedRow = observer(function RepeatedRow(
  props: Props & { code: string; style: RepeatedStyle },
) {
  const { code, style, store } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { colors } = useTheme();
  const { name, tenantSpuId, dresName, prices } = style;
  // Undefined as long as nothing was decided for this code.
  const choice = store.codeRepeatStrategy.get(code);

  function askForCode() {
    PromptInputDialog.show({
      title: t('giveNewCode'),
      defaultText: choice?.type === 'new' ? choice.code : code,
      // Returning undefined accepts the text. For the code "A12" both an empty text and " A12 "
      // are refused, while "A12-1" passes.
      findFault: (text) =>
        text.trim() && text.trim() !== code ? undefined : t('codeInUse', { code, name }),
      // Trimmed just as in the check, so that what is stored is what was checked.
      onConfirm: (text: string) => store.decide(code, { type: 'new', code: text.trim() }),
    });
  }

  // The text key doubles as the React key of the button, so no two actions may share one.
  const actions: [text: TextKey, icon: IconName, press: () => void][] = [
    ['sameGoodsAsOwn', 'ic_bind', () => store.decide(code, { type: 'bind', tenantSpuId }, prices)],
    ['giveNewCode', 'ui_edit', askForCode],
    ['editAsNewGoods', 'jia', () => editAsNew(style, props)],
  ];
  // An own tenantSpuId of 5 and a choice of 5 show the name of the shop's goods. A choice of 9 can
  // only be goods added through the editor, which are called by the style's dresName. Without a
  // choice this stays undefined, and the note falls back to the conflict in red.
  const decided =
    choice?.type === 'new'
      ? t('newCodeIs', { code: choice.code })
      : choice && t('boundToOwn', { name: choice.tenantSpuId === tenantSpuId ? name : dresName });
  return (
    <View style={styles.row}>
      <Text style={styles.title}>{dresName}</Text>
      <Text style={styles.code}>{code}</Text>
      <Text style={[styles.note, decided ? styles.decided : styles.conflict]}>
        {decided ?? t('codeInUse', { code, name })}
      </Text>
      {actions.map(([text, icon, press]) => (
        <Touchable
          key={text}
          style={styles.action}
          hitSlop={8}
          accessibilityRole="button"
          onPress={press}
        >
          <IconFont name={icon} size={14} color={colors.qk_secondaryInfoColor} />
          <Text style={styles.actionText}>{t(text)}</Text>
        </Touchable>
      ))}
    </View>
  );
});

/**
 * The note takes the full width, which in a wrapping row forces the actions onto the line below
 * it.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    list: { marginTop: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      columnGap: 14,
      rowGap: 10,
      padding: 12,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    title: text.name,
    code: { ...text.body, textDecorationLine: 'underline' },
    note: { ...text.note, width: '100%' },
    conflict: { color: colors.qk_redColor },
    decided: { color: colors.qk_greenColor },
    action: { flexDirection: 'row', alignItems: 'center', gap: 4, minHeight: 28 },
    actionText: text.body,
  });
}
