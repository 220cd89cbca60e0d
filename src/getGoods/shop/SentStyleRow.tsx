import { StyleSheet, Text, View } from 'react-native';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import type { SentStyle } from '../owed/owedGoods';

/** The titles above them. */
export function SentStylesHead() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={[styles.row, styles.head]}>
      <Text style={[styles.text, styles.note]}>{t('goods')}</Text>
      <Text style={styles.note}>{t('num')}</Text>
    </View>
  );
}

/** Goods that came with a bill. */
export function SentStyleRow({ item }: { item: SentStyle }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { styleCode, styleName, billNo, proDate, num, vxDocCaptions } = item;
  return (
    <View style={styles.row}>
      <KZImageView
        name={styleName}
        source={getUrlFromAllByHeight.getCoverFormDocVxCaption(vxDocCaptions?.docId)}
        urls={getUrlFromAllByHeight.getOrgFormDocVxCaption(vxDocCaptions?.docId)}
        style={styles.picture}
      />
      <View style={styles.text}>
        <Text style={styles.name} numberOfLines={1}>
          {`${styleName} ${styleCode}`}
        </Text>
        <Text
          style={styles.note}
          numberOfLines={1}
        >{`${DateUtl.dateText(proDate)}  #${billNo}`}</Text>
      </View>
      <Text style={styles.num}>{piecesText(num)}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    head: { paddingVertical: 8 },
    picture: { width: 44, height: 44 },
    text: { flex: 1, gap: 4 },
    name: text.value,
    note: text.note,
    num: text.amount,
  });
}
