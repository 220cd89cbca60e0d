import { StyleSheet, Text, View } from 'react-native';
import type { ShopBillLine } from '../../bill/history/transfers/ShopBill';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { GoodsKZImageView } from '../../components/picture/GoodsKZImageView';
import { goodsPicture } from '../../components/picture/goodsPicture';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  /** Any line of the style. */
  line: ShopBillLine;
  note: string;
  isOpen?: boolean;
  onToggle?: () => void;
}

const PICTURE = 60;

/** A style that another shop wants, above its colours and sizes. */
export function AskedStyle({ line, note, isOpen, onToggle }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { dresName, dresCode, shopSpuFlag } = line;
  return (
    <Touchable
      role="button"
      aria-expanded={isOpen}
      style={styles.row}
      disabled={!onToggle}
      onPress={onToggle}
    >
      <GoodsKZImageView
        name={dresName}
        style={styles.picture}
        source={goodsPicture(line, PICTURE).source}
        shopSpuFlag={shopSpuFlag}
      />
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={1}>
          {dresName}
        </Text>
        <Text style={styles.note}>{dresCode}</Text>
        <Text style={styles.note}>{note}</Text>
      </View>
      {onToggle ? (
        <IconFont
          name={isOpen ? 'ic_arrow_10_up' : 'ic_arrow_10_down'}
          size={12}
          color={colors.qk_tertiaryInfoColor}
        />
      ) : null}
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12 },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 6 },
    texts: { flex: 1, gap: 4 },
    name: text.value,
    note: text.note,
  });
}
