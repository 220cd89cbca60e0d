import { StyleSheet, Text, View } from 'react-native';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { salePriceText } from '../../goods/prices/salePriceOf';
import { NumEditItemView } from './NumEditItemView';
import type { FlashGoods } from './SecondKillApi';

interface Props {
  item: FlashGoods;
  execNum?: number;
  stockNum?: number;
  /** Without them the numbers are only read. */
  onExecNumChanged?: (price: number) => void;
  onStockNumChanged?: (num: number) => void;
}

const PICTURE_SIZE = 90;

/** The goods of a flash sale, with their price and how many there are. */
export function FlashGoodsRow(props: Props) {
  const { item, execNum, stockNum, onExecNumChanged, onStockNumChanged } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [cover] = item.docId?.split(',') ?? [];
  return (
    <View style={styles.row}>
      <KZImageView
        name={item.name}
        style={styles.picture}
        source={getUrlFromAllByHeight.docURLWithWH(cover, PICTURE_SIZE, PICTURE_SIZE)}
        userInteractionEnabled={false}
      />
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={2}>
          {item.name}
        </Text>
        <Text style={styles.note}>{`${item.code}  ${salePriceText(item)}`}</Text>
        <View style={styles.numbers}>
          {onExecNumChanged && onStockNumChanged ? (
            <>
              <NumEditItemView
                title={t('flashPrice')}
                value={execNum}
                onValueChange={onExecNumChanged}
              />
              <NumEditItemView
                onlyInteger
                title={t('flashStock')}
                value={stockNum}
                onValueChange={onStockNumChanged}
              />
            </>
          ) : (
            <>
              <Text style={styles.price}>{moneyText(Number(execNum))}</Text>
              <Text style={styles.note}>{`${t('flashStock')} ${stockNum}`}</Text>
            </>
          )}
        </View>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      gap: 12,
      padding: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: 7 },
    texts: { flex: 1, justifyContent: 'space-between', gap: 6 },
    name: text.value,
    note: text.note,
    numbers: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 14 },
    price: text.amount,
  });
}
