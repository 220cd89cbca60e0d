import { StyleSheet, View } from 'react-native';
import { SavedGoodsRow } from '../../bill/details/cells/SavedGoodsRow';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { times } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { DeliveryGoods } from './SaleBillDeliveryStore';

interface Props {
  item: DeliveryGoods;
  extIsOpen: boolean;
  onOpenStatusChanged: (isOpen: boolean) => void;
}

/** A style of a saved sale, with a button that takes it along or leaves it out. */
export function BillDeliveryGoodsItemCell({ item, extIsOpen, onOpenStatusChanged }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { dresName = '', dresCode, providerName, realPrice, num, money, unDeliveryNum } = item;
  // Its pieces may have had several prices.
  const isOnePrice = times(realPrice, num) === money;
  return (
    <View style={styles.row}>
      <View style={styles.goods}>
        <SavedGoodsRow
          line={{ ...item, dresCode: [dresCode, providerName].filter(Boolean).join(' · ') }}
          figure={`${t('notDeliveryNumber')} ${unDeliveryNum}`}
          note={isOnePrice ? `${moneyText(realPrice)} × ${num}` : moneyText(money)}
        />
      </View>
      <Touchable
        style={styles.button}
        hitSlop={8}
        accessibilityRole="button"
        accessibilityLabel={`${dresName} ${t(extIsOpen ? 'close' : 'add')}`}
        onPress={() => onOpenStatusChanged(!extIsOpen)}
      >
        <IconFont
          name={extIsOpen ? 'ic_close' : 'shouye-xinzeng'}
          size={14}
          color={colors.qk_secondaryInfoColor}
        />
      </Touchable>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    goods: { flex: 1 },
    button: {
      width: 30,
      height: 30,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 15,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
  });
}
