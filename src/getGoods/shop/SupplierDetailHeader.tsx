import { StyleSheet, Text, View } from 'react-native';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { supplierText } from '../../purchase/ticket/TicketSupplier';
import type { SupplierShop } from '../supplierPlatform';
import { BoundPicture } from '../suppliers/BoundPicture';

interface Props {
  shop: SupplierShop;
  isBound: boolean;
  /** The logo is round. */
  hasRoundLogo?: boolean;
  actions: { title: string; onPress: () => void }[];
}

/** Whose shop it is, and what can be done about him. */
export function SupplierDetailHeader({ shop, isBound, hasRoundLogo, actions }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { mpErpName, mpErpAvatar, shopName, address } = shop;
  return (
    <View style={styles.block}>
      <BoundPicture
        source={mpErpAvatar}
        isBound={isBound}
        style={[styles.logo, hasRoundLogo && styles.round]}
      />
      <View style={styles.text}>
        <Text style={styles.name} numberOfLines={1}>
          {supplierText(mpErpName)}
        </Text>
        <Text style={styles.note} numberOfLines={2}>
          {address || shopName}
        </Text>
        <View style={styles.actions}>
          {actions.map(({ title, onPress }) => (
            <SecondaryButton key={title} isSmall text={title} onPress={onPress} />
          ))}
        </View>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    block: {
      flexDirection: 'row',
      gap: 14,
      paddingHorizontal: 16,
      paddingVertical: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    logo: { width: 64, height: 64 },
    round: { borderRadius: 32 },
    text: { flex: 1, gap: 4 },
    name: text.heading,
    note: text.note,
    actions: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 4 },
  });
}
