import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import type { StyleBlock } from './ChainDistBillDetailStore';
import { comesIn, type DistributionLine } from './DistributionBill';
import { SkuChips } from './SkuChips';
import { priceKeyOf, salePriceTypes } from './salePriceTypes';

const UNPRICED = '--';

interface Props {
  block: StyleBlock;
  prices?: Record<string, number | undefined>;
  /** Left out where nothing can be changed any more. */
  onEditPrices?: () => void;
  counterOf?: (line: DistributionLine) => ((num: number) => void) | undefined;
}

/** A style of a distribution bill, and for how much it will be sold. */
export function StyleBlockView({ block, prices = {}, onEditPrices, counterOf }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { colors } = useTheme();
  const { first, lines, num, money } = block;
  const seesMoney = PermissionSvc.hasGeneralPermission(Generals.purprice);
  const picture = first.vxDocCaptions?.docId;
  const types = lines.some(comesIn) ? salePriceTypes() : [];
  return (
    <View style={styles.block}>
      <View style={styles.goods}>
        <KZImageView
          name={first.dresName}
          source={getUrlFromAllByHeight.getCoverFormDocVxCaption(picture)}
          urls={getUrlFromAllByHeight.getOrgFormDocVxCaption(picture)}
        />
        <View style={styles.words}>
          <Text style={styles.name} numberOfLines={1}>
            {first.dresName}
          </Text>
          <Text style={styles.note}>{first.dresCode}</Text>
          <View style={styles.sums}>
            <Text style={styles.body}>{piecesText(num)}</Text>
            {seesMoney ? <Text style={styles.body}>{moneyText(money)}</Text> : null}
          </View>
        </View>
      </View>
      <SkuChips lines={lines} counterOf={counterOf} />
      {types.length ? (
        <TouchableOpacity
          style={styles.prices}
          accessibilityRole="button"
          disabled={!onEditPrices}
          onPress={onEditPrices}
        >
          <Text style={styles.price}>
            {types
              .map((type) => {
                const price = prices[priceKeyOf(type)];
                return `${type.codeName} ${price ? moneyText(price) : UNPRICED}`;
              })
              .join('   ')}
          </Text>
          {onEditPrices ? (
            <IconFont name="ic_arrow_10" size={13} color={colors.qk_tertiaryInfoColor} />
          ) : null}
        </TouchableOpacity>
      ) : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const line = {
    borderColor: colors.qk_primarySeparatorColor,
  };
  return StyleSheet.create({
    block: {
      ...line,
      marginTop: 10,
      padding: 12,
      gap: 10,
      borderBottomWidth: StyleSheet.hairlineWidth,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    goods: { flexDirection: 'row', gap: 12 },
    words: { flex: 1, gap: 4 },
    sums: { flexDirection: 'row', gap: 16 },
    name: text.name,
    note: text.note,
    body: text.body,
    prices: {
      ...line,
      minHeight: 40,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      borderTopWidth: StyleSheet.hairlineWidth,
    },
    price: { ...text.body, flex: 1 },
  });
}
