import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seenCustomer } from '../../core/rights/seenCustomer';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { jumpToConsumer } from '../../customer/jumpHelper';
import { openGoodsDetails } from '../../goods/openGoodsDetails';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { reportMoney } from '../reportMoney';
import type { ProfitRow, ReportedGoods } from '../reportRows';
import { getMatPrice } from './profitDimensions';
import { nameOfRow, QueryBusType } from './profitGroups';

type Navigation = ScreenProps['navigation'];

interface CellProps {
  item: ProfitRow;
  navigation: Navigation;
}

interface GoodsCellProps {
  item: Partial<ReportedGoods>;
  navigation: Navigation;
  showsPrice?: boolean;
  /** What was searched for; it stands out. */
  keyword?: string;
}

const PICTURE = 44;

/** What somebody may not see isn't in the answer. */
function priceText(item: Partial<ReportedGoods>) {
  const price = getMatPrice(item);
  return price === undefined ? HIDDEN : reportMoney(price);
}

/** Goods in a table of figures; a tap on them opens their record. */
export function SpuItemCell({ item, navigation, showsPrice, keyword }: GoodsCellProps) {
  const sought = { keyword, keywords: item.matchedTokens, numberOfLines: 1 };
  const styles = withPropsStyles(useTheme(), getStyles);
  const cover = item.fileId?.split(',')[0];
  return (
    <View style={styles.goods}>
      <KZImageView
        name={item.dresName}
        style={styles.picture}
        source={getUrlFromAllByHeight.docURLWithWH(cover, 2 * PICTURE, 2 * PICTURE)}
        urls={getUrlFromAllByHeight.originDocURLs(item.fileId)}
      />
      <Touchable
        role="button"
        hitSlop={4}
        style={styles.texts}
        disabled={!item.tenantSpuId}
        onPress={() => openGoodsDetails(navigation, item.tenantSpuId)}
      >
        <HighlightText {...sought} style={styles.name} text={item.dresName} isName />
        <View style={styles.codeLine}>
          <HighlightText {...sought} style={styles.note} text={item.dresCode} />
          {showsPrice ? <Text style={styles.note}>{priceText(item)}</Text> : null}
        </View>
      </Touchable>
    </View>
  );
}

/** Leads on to what it names. */
function Link({ children, onPress }: { children: string; onPress: () => void }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable role="link" style={styles.link} hitSlop={8} onPress={onPress}>
      <Text style={[styles.name, styles.linkText]} numberOfLines={1}>
        {children}
      </Text>
      <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
    </Touchable>
  );
}

function BillItemCell({ item, navigation }: CellProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const open = () => {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.sale.query)) return;
    navigation.navigate('SaleBillDetailsV2Screen', { billId: item.billId });
  };
  return (
    <View style={styles.texts}>
      <Link onPress={open}>{String(item.billNo ?? '')}</Link>
      <Text style={styles.note} numberOfLines={1}>
        {seenCustomer(item.vxCaption?.compId) || '-'}
      </Text>
    </View>
  );
}

function CustItemCell({ item }: CellProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Some servers have no other number in a row than the customer's.
  const { id, compId = id, vxCaption } = item;
  const name = seenCustomer(vxCaption?.compId) || '-';
  if (!compId || compId < 0) return <Text style={styles.name}>{name}</Text>;
  const open = () => {
    if (PermissionSvc.hasPermissionAndShowMessage(Features.customer.query)) {
      jumpToConsumer(compId);
    }
  };
  return <Link onPress={open}>{name}</Link>;
}

function StaffItemCell({ item }: CellProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { ownerId, shopId } = item.vxCaption ?? {};
  const shop =
    PermissionSvc.hasPermission(Features.diary.multiShop) && (shopId || t('unknownShop'));
  return (
    <View style={styles.texts}>
      <Text style={styles.name} numberOfLines={1}>
        {ownerId}
      </Text>
      {shop ? (
        <Text style={[styles.note, styles.shop]} numberOfLines={1}>{`(${shop})`}</Text>
      ) : null}
    </View>
  );
}

const CELLS: Partial<Record<QueryBusType, (props: CellProps) => ReactNode>> = {
  [QueryBusType.goods]: (props) => <SpuItemCell {...props} showsPrice />,
  [QueryBusType.bill]: BillItemCell,
  [QueryBusType.cust]: CustItemCell,
  [QueryBusType.staff]: StaffItemCell,
};

/** Draws what a row of the profit statistics is about. */
export function subjectCell(type: QueryBusType, navigation: Navigation) {
  const Cell = CELLS[type];
  return (row: ProfitRow) =>
    Cell ? <Cell item={row} navigation={navigation} /> : nameOfRow(type, row);
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    goods: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 4 },
    texts: { flexShrink: 1 },
    codeLine: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 4 },
    name: { ...text.body, color: colors.qk_primaryInfoColor },
    note: text.caption,
    shop: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    link: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    linkText: { flexShrink: 1 },
  });
}
