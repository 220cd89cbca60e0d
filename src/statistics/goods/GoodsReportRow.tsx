import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { goodsPicture } from '../../components/picture/goodsPicture';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { ReportedGoods } from '../reportRows';

const PICTURE = 72;

interface Props {
  item: ReportedGoods;
  figures: { title: string; value: ReactNode }[];
  onPress?: () => void;
  children?: ReactNode;
}

/** Goods of a report with their figures below name and code. */
export function GoodsReportRow({ item, figures, onPress, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <View style={styles.goods}>
        <KZImageView name={item.dresName} style={styles.picture} {...goodsPicture(item, PICTURE)} />
        <Touchable role="button" style={styles.texts} disabled={!onPress} onPress={onPress}>
          <Text style={styles.name} numberOfLines={1}>
            {item.dresName}
          </Text>
          <Text style={styles.note} numberOfLines={1}>
            {item.dresCode}
          </Text>
          <View style={styles.figures}>
            {figures.map(({ title, value }) => (
              <Text key={title} style={styles.note}>
                {title} <Text style={styles.figure}>{value}</Text>
              </Text>
            ))}
          </View>
        </Touchable>
      </View>
      {children}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { padding: 12, gap: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    goods: { flexDirection: 'row', gap: 12 },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 6 },
    texts: { flex: 1, gap: 4 },
    name: text.label,
    note: text.caption,
    figures: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 4 },
    figure: { color: colors.qk_primaryInfoColor },
  });
}
