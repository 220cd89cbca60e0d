import type { ReactNode } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Tick } from '../../../components/icons/Tick';
import { goodsPicture, type PicturedGoods } from '../../../components/picture/goodsPicture';
import { KZImageView } from '../../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';

interface Props {
  goods: PicturedGoods & {
    code: string;
    name: string;
    execFailedCause?: string;
    vxCaption?: { shopId?: string };
  };
  /** Nothing where goods can't be ticked. */
  isTicked?: boolean;
  onPress?: () => void;
  children?: ReactNode;
}

const PICTURE_SIZE = 60;

/** A goods of a record, with what became of it. */
export function AdjustSpuCell({ goods, isTicked, onPress, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { code, name, execFailedCause, vxCaption } = goods;
  const canTick = isTicked !== undefined;
  return (
    <TouchableOpacity
      style={styles.row}
      disabled={!onPress}
      accessibilityRole={canTick ? 'checkbox' : undefined}
      accessibilityLabel={`${name} ${code}`}
      aria-checked={isTicked}
      onPress={onPress}
    >
      {canTick ? <Tick isOn={isTicked} /> : null}
      <KZImageView
        name={name}
        style={styles.picture}
        source={goodsPicture(goods, PICTURE_SIZE).source}
        userInteractionEnabled={false}
      />
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text style={styles.name} numberOfLines={1}>
            {name}
          </Text>
          <Text style={styles.shop} numberOfLines={1}>
            {vxCaption?.shopId}
          </Text>
        </View>
        <Text style={styles.note}>{code}</Text>
        {children}
        {execFailedCause ? <Text style={styles.cause}>{execFailedCause}</Text> : null}
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: 8 },
    texts: { flex: 1, gap: 4 },
    line: { flexDirection: 'row', gap: 8 },
    name: { ...text.value, flex: 1 },
    shop: { ...text.caption, maxWidth: '50%' },
    note: text.note,
    cause: { ...text.note, color: colors.qk_orangeColor },
  });
}
