import { StyleSheet, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { ReceiptSuppCard } from './ReceiptSuppCard';
import type { ReceiptSupplier } from './ReceiptSuppSvc';

interface Props {
  item: ReceiptSupplier;
  /** He is ticked. */
  shouldSubs: boolean;
  onStateChanged: (item: ReceiptSupplier) => void;
}

/** A supplier to subscribe to. */
export function ReceiptSuppGuideItem({ item, shouldSubs, onStateChanged }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <ReceiptSuppCard item={item}>
        {item.flag === 0 ? (
          <Touchable
            hitSlop={10}
            accessibilityRole="checkbox"
            accessibilityLabel={item.suppShopName}
            aria-checked={shouldSubs}
            onPress={() => onStateChanged(item)}
          >
            <Tick isOn={shouldSubs} />
          </Touchable>
        ) : null}
      </ReceiptSuppCard>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    card: {
      marginHorizontal: 20,
      marginBottom: 10,
      borderRadius: 5,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
