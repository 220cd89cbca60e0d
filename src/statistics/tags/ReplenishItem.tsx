import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { NumberField } from '../../components/form/NumberField';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { goodsPicture } from '../../components/picture/goodsPicture';
import { KZImageView } from '../../components/picture/KZImageView';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { costText } from '../reportMoney';
import { StockModal } from './StockModal';
import { type ReplenishRow, type SuggestedPurchase, suggestedNum } from './SuggestedPurchase';

const PICTURE = 60;

interface Props {
  item: ReplenishRow;
  store: SuggestedPurchase;
  /** Where the supplier can be chosen. */
  supplier?: ReactNode;
}

/** A colour and size to order more of. A tick or an entry draws only its own row again. */
export const ReplenishItem = observer(function ReplenishItem(props: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { item, store, supplier } = props;
  const sought = { keyword: store.searchToken, keywords: item.matchedTokens };
  const isOn = store.ticked.has(item);
  const canOrder = store.hasSupplier(item);
  const { vxCaption = {}, purPrice } = item;
  const spec = [vxCaption.colorId, vxCaption.sizeId].filter(Boolean).join(' ');

  return (
    <View style={styles.row}>
      <Touchable
        role="checkbox"
        aria-checked={isOn}
        aria-disabled={!canOrder}
        aria-label={[item.name, spec].join(' ')}
        hitSlop={12}
        onPress={() =>
          canOrder
            ? store.toggle(item)
            : Toast.show(t(supplier ? 'chooseSupplierFirst' : 'noSupplierToOrder'))
        }
      >
        <Tick isOn={isOn} isFixed={!canOrder} />
      </Touchable>
      <KZImageView name={item.name} style={styles.picture} {...goodsPicture(item, PICTURE)} />
      <View style={styles.texts}>
        <HighlightText style={styles.name} text={item.name} {...sought} numberOfLines={1} />
        <HighlightText style={styles.note} text={item.code} {...sought} numberOfLines={1} />
        <Text style={styles.spec} numberOfLines={1}>
          {spec}
        </Text>
        <Text style={styles.note}>{captioned(t('purPrice'), costText(purPrice))}</Text>
        {canOrder ? null : (
          <Text style={styles.warning}>
            {t(supplier ? 'chooseSupplierFirst' : 'noSupplierToOrder')}
          </Text>
        )}
      </View>
      <View style={styles.numbers}>
        {supplier}
        <Touchable role="button" hitSlop={8} onPress={() => StockModal.show(item)}>
          <Text style={styles.note}>
            {t('suggested')} <Text style={styles.suggested}>{suggestedNum(item)}</Text>
          </Text>
        </Touchable>
        <NumberField
          title={t(item.returnNum === undefined ? 'purchaseNum' : 'sentBackNum')}
          style={styles.field}
          value={store.numOf(item)}
          editable={canOrder}
          emptyToZero
          onType={(num) => store.ticked.type(item, num)}
          onChange={(num) => store.updatePurchaseAmount(item, num)}
        />
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 4 },
    texts: { flex: 1, gap: 3 },
    name: text.label,
    note: text.caption,
    spec: { ...text.body, color: colors.qk_primaryInfoColor },
    warning: { ...text.caption, color: colors.qk_orangeTagColor },
    numbers: { alignItems: 'flex-end', gap: 6 },
    suggested: { ...text.value, fontWeight: '600' },
    field: { width: 80 },
  });
}
