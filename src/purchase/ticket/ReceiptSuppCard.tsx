import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { ReceiptSupplier } from './ReceiptSuppSvc';

interface Props {
  item: ReceiptSupplier;
  /** At the right end. */
  children?: ReactNode;
}

/** A supplier who sends receipts: sign, name and address. */
export function ReceiptSuppCard({ item, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { suppShopName, suppShopAddr, vxDocCaptions } = item;
  return (
    <View style={styles.card}>
      <KZImageView
        source={getUrlFromAllByHeight.getCoverFormDocVxCaption(vxDocCaptions?.logoDocId)}
        userInteractionEnabled={false}
        style={styles.logo}
      />
      <View style={styles.text}>
        <Text style={styles.name} numberOfLines={1}>
          {suppShopName}
        </Text>
        <Text style={styles.address} numberOfLines={2}>
          {suppShopAddr}
        </Text>
      </View>
      {children}
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      minHeight: 82,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 12,
      paddingVertical: 10,
    },
    logo: { width: 50, height: 50, borderRadius: 5 },
    text: { flex: 1, gap: 6 },
    name: text.value,
    address: text.note,
  });
}
