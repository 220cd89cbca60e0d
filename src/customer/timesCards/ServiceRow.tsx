import { StyleSheet, Text, View } from 'react-native';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { ServiceGoods } from './timesCardApi';

const PICTURE_SIZE = 56;

/** The service that a card pays for, below the row that names it. */
export function ServiceRow({ service: { name, code, docId } }: { service: ServiceGoods }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [cover] = docId?.split(',') ?? [];
  return (
    <View style={styles.row}>
      <KZImageView
        name={name}
        style={styles.picture}
        source={getUrlFromAllByHeight.docURLWithWH(cover, PICTURE_SIZE, PICTURE_SIZE)}
      />
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={1}>
          {name}
        </Text>
        <Text style={styles.code}>{code}</Text>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingBottom: 12,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: 7 },
    texts: { flex: 1, gap: 4 },
    name: texts(theme).value,
    code: texts(theme).note,
  });
}
