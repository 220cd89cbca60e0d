import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import type { OwedStyle } from './owedGoods';

interface Props {
  item: OwedStyle;
  /** Opens and closes the table. */
  onPress: () => void;
}

/** A style of which a supplier still has to send something. */
export function CheckGoodsForOweCell({ item, onPress }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { styleCode, styleName, orderDate, num, restNum, show, vxDocCaptions } = item;
  return (
    <View style={styles.card}>
      <TouchableOpacity
        style={styles.head}
        accessibilityRole="button"
        aria-expanded={Boolean(show)}
        onPress={onPress}
      >
        <KZImageView
          name={styleName}
          source={getUrlFromAllByHeight.getCoverFormDocVxCaption(vxDocCaptions?.docId)}
          userInteractionEnabled={false}
        />
        <View style={styles.text}>
          <Text style={styles.name} numberOfLines={1}>
            {styleName ?? styleCode}
          </Text>
          <Text style={styles.note} numberOfLines={1}>
            {[styleCode, DateUtl.dateText(orderDate)].filter(Boolean).join('  ')}
          </Text>
          <Text style={styles.note}>{`${t('orderedPieces')} ${piecesText(num)}`}</Text>
        </View>
        <View style={styles.owed}>
          <Text style={styles.note}>{t('oweGoods')}</Text>
          <Text style={styles.rest}>{piecesText(restNum)}</Text>
        </View>
        <IconFont
          name={show ? 'ic_arrow_10_up' : 'ic_arrow_10_down'}
          size={12}
          color={colors.qk_tertiaryInfoColor}
        />
      </TouchableOpacity>
      {show ? <OwedTableView item={item} /> : null}
    </View>
  );
}

function OwedTableView({ item: { colors = [], sizes = [], grid = [] } }: Pick<Props, 'item'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View>
      <View style={styles.line}>
        <Text style={[styles.cell, styles.first]}>{stores.commonStore.spec1.name}</Text>
        {sizes.map((size) => (
          <Text key={size} style={styles.cell} numberOfLines={1}>
            {size}
          </Text>
        ))}
      </View>
      {colors.map((color, row) => (
        <View key={color} style={styles.line}>
          <Text style={[styles.cell, styles.first]} numberOfLines={1}>
            {color}
          </Text>
          {sizes.map((size, column) => (
            <Text key={size} style={[styles.cell, styles.num]}>
              {grid[row][column]}
            </Text>
          ))}
        </View>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginTop: 10,
      marginHorizontal: 12,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12 },
    text: { flex: 1, gap: 3 },
    name: text.value,
    note: text.caption,
    owed: { alignItems: 'flex-end', gap: 4 },
    rest: { ...text.amount, color: colors.qk_orangeColor },
    line: {
      flexDirection: 'row',
      paddingHorizontal: 12,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    cell: { ...text.note, flex: 1, height: 42, lineHeight: 42, textAlign: 'center' },
    first: { flex: 1.4, textAlign: 'left' },
    num: { color: colors.qk_primaryInfoColor },
  });
}
