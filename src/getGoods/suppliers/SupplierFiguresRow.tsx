import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { figureText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { isDuoNavigatorCapableAtLaunch } from '../../duo/isDuoNavigatorCapableAtLaunch';
import { purchaseMoneyText } from '../../purchase/purchasePrices';
import { supplierText } from '../../purchase/ticket/TicketSupplier';
import type { BoughtSums } from '../supplierPlatform';
import { BoundPicture } from './BoundPicture';

interface Props extends BoughtSums {
  name?: string;
  /** What was searched for; it stands out. */
  keyword?: string;
  /** The shop's own purchases are others than the bills that he sent. */
  billsTitle?: TextKey;
  picture?: string | string[];
  isBound?: boolean;
  isStopped?: boolean;
  onPress: () => void;
}

/** A supplier with what he sold to the shop. */
export function SupplierFiguresRow(props: Props) {
  const { picture, isBound, isStopped, keyword, billsTitle = 'incomingNumber' } = props;
  const { billCount = 0, totalNum = 0, totalSum } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const name = supplierText(props.name);
  const money = purchaseMoneyText(totalSum);
  return (
    <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={props.onPress}>
      <BoundPicture source={picture} isBound={isBound} />
      <View style={styles.content}>
        <View style={styles.title}>
          <HighlightText
            style={styles.name}
            numberOfLines={1}
            text={name}
            keyword={keyword}
            isName
          />
          {isStopped ? <Text style={styles.mark}>{t('stopped')}</Text> : null}
        </View>
        <View style={[styles.figures, isDuoNavigatorCapableAtLaunch && styles.stacked]}>
          <Text
            style={[styles.note, styles.main]}
          >{`${t(billsTitle)}: ${figureText(billCount)}`}</Text>
          <Text
            style={styles.note}
            numberOfLines={1}
          >{`${t('num')}: ${figureText(totalNum)}`}</Text>
          <Text style={styles.note} numberOfLines={1}>{`${t('money')}: ${money}`}</Text>
        </View>
      </View>
      <IconFont name="ic_arrow_10" size={12} color={colors.qk_tertiaryInfoColor} />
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
      paddingHorizontal: 14,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    content: { flex: 1, minWidth: 0, gap: 6 },
    title: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
    name: { ...text.name, flexShrink: 1 },
    mark: text.note,
    figures: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 20, rowGap: 2 },
    stacked: { flexDirection: 'column' },
    note: { ...text.note, flexShrink: 1 },
    main: { color: colors.qk_orangeColor },
  });
}
