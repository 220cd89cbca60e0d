import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { Touchable } from '../../components/form/Touchable';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import { IconFont } from '../../components/icons/IconFont';
import { Tick } from '../../components/icons/Tick';
import { RowTitle, RowWithButtons } from '../../components/list/RowWithButtons';
import { SwipeRow, type SwipeRowHandle } from '../../components/list/SwipeRow';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { RoleParamKeys } from '../../core/parameters/RoleParamKeys';
import { TenantParamKeys } from '../../core/parameters/TenantParamKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { inUnits } from '../../core/texts/unitText';
import { writtenDay } from '../../core/texts/writtenDay';
import type { GoodsRow } from '../GoodsRow';
import { salePriceText } from '../prices/salePriceOf';
import { GoodsBadges } from './GoodsBadges';

interface Props {
  goods: GoodsRow;
  onPress: () => void;
  /** Opens the figures of the goods by colour and size. */
  onOpenSheet: () => void;
  onLongPress?: () => void;
  /** Nothing while goods aren't being ticked. */
  isTicked?: boolean;
  /** Shows what the app market offers for the goods. */
  onOpenMarket?: () => void;
  /** The first card explains its figures once. */
  isFirst?: boolean;
}

export const CARD_HEIGHT = 138;
const PICTURE_SIZE = 110;
const MALL_HINT_KEY = 'hasShowGoodsInvHint';

/** One style of the list. A swipe to the left, or a tap on the figures, opens its sheet. */
export const GoodsCard = observer(function GoodsCard(props: Props) {
  const { goods, onPress, onOpenSheet, onLongPress, isTicked, onOpenMarket } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const row = useRef<SwipeRowHandle>(null);
  const { docId, name, code, matchedTokens, vxCaption, saleEndDate, marketDate } = goods;
  const [cover] = docId?.split(',') ?? [];
  const { isClothesIndustry } = stores.commonStore;
  const showsBrand =
    LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.goodsListShowBrandName) === '1';

  function openSheet() {
    row.current?.close();
    onOpenSheet();
  }

  const action = {
    text: t('stockFigures'),
    isSafe: true,
    onPress: openSheet,
  };
  const isPicking = isTicked !== undefined;
  const label = `${name} ${code}`;
  const Row = isPicking ? TouchableOpacity : RowWithButtons;
  const tick = isPicking && {
    accessibilityRole: 'checkbox' as const,
    accessibilityLabel: label,
    'aria-checked': isTicked,
  };
  const title = (
    <HighlightText style={styles.name} numberOfLines={1} text={name} keywords={matchedTokens} />
  );
  return (
    <View style={styles.frame}>
      <SwipeRow ref={row} rightActions={isPicking ? [] : [action]} onOpen={openSheet}>
        <Row style={styles.card} onPress={onPress} onLongPress={onLongPress} {...tick}>
          {isPicking ? <Tick isOn={isTicked} /> : null}
          <View>
            <KZImageView
              name={name}
              style={styles.picture}
              source={getUrlFromAllByHeight.docURLWithWH(cover, PICTURE_SIZE, PICTURE_SIZE)}
              userInteractionEnabled={false}
            />
            {goods.videoUrl ? <Text style={styles.video}>{t('video')}</Text> : null}
          </View>
          <View style={styles.texts}>
            <View style={styles.line}>
              {isPicking ? (
                title
              ) : (
                <RowTitle
                  style={styles.title}
                  accessibilityLabel={label}
                  onPress={onPress}
                  onLongPress={onLongPress}
                >
                  {title}
                </RowTitle>
              )}
              <GoodsBadges {...goods} />
            </View>
            <View style={styles.line}>
              <HighlightText
                style={styles.code}
                numberOfLines={1}
                text={isClothesIndustry ? code : [code, vxCaption?.colorIds].join(' ')}
                keywords={matchedTokens}
              />
              {showsBrand ? (
                <Text style={styles.brand} numberOfLines={1}>
                  {vxCaption?.brandId}
                </Text>
              ) : null}
            </View>
            <View style={[styles.line, styles.wrapped]}>
              <Text style={styles.price}>{salePriceText(goods)}</Text>
              <Text style={styles.date}>
                {saleEndDate
                  ? t('soldUntil', { date: writtenDay(saleEndDate) })
                  : t('marketSince', { date: writtenDay(marketDate) })}
              </Text>
            </View>
            <Figures {...props} />
          </View>
          {onOpenMarket && !isPicking ? (
            <Touchable
              hitSlop={10}
              accessibilityRole="button"
              accessibilityLabel={`${name} ${t('appMarket')}`}
              onPress={onOpenMarket}
            >
              <IconFont name="gengduo" size={18} color={colors.qk_tertiaryInfoColor} />
            </Touchable>
          ) : null}
        </Row>
      </SwipeRow>
    </View>
  );
});

/** What there is and what was sold, on request of all shops too. */
const Figures = observer(function Figures({ goods, onOpenSheet, ...props }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, invNum = 0, salesNum, movingNum = 0, mallInvNum = 0, vxCaption } = goods;
  const { stockNumAllShop, salesNumAllShop } = goods;
  const { mall, showMallInvNum, roleParams, tenantParams } = stores.commonStore;
  const showsAllShops =
    roleParams[RoleParamKeys.rofa_spu_list_stat_all_shop] === '1' && stockNumAllShop !== undefined;
  const showsTransfers = tenantParams[TenantParamKeys.rofa_spu_list_show_data] === '1';
  const mallStock = <Text style={styles.note}>({mallInvNum})</Text>;
  const isPicking = props.isTicked !== undefined;
  const unit = vxCaption?.unit || stores.goodPropsStore.defUnit;
  const button = !isPicking && {
    accessibilityRole: 'button' as const,
    accessibilityLabel: `${name} ${t('stockFigures')}`,
    onPress: onOpenSheet,
  };
  return (
    <Touchable style={styles.figures} hitSlop={8} disabled={isPicking} {...button}>
      <View style={styles.numbers}>
        <Figure title={t('inventory')} num={inUnits(invNum, unit)} />
        {mall.isOpen && showMallInvNum ? (
          <FirstTimeHint
            storageKey={MALL_HINT_KEY}
            text={t('mallStockHint')}
            isReady={Boolean(props.isFirst)}
            isForEverybody
          >
            {mallStock}
          </FirstTimeHint>
        ) : null}
        {showsTransfers ? (
          <Figure title={t('movingNum')} num={movingNum} />
        ) : (
          <Figure title={t('soldNum')} num={salesNum} />
        )}
      </View>
      {showsAllShops ? (
        <View style={styles.numbers}>
          <Text style={styles.note}>{t('allShops')}</Text>
          <Figure title={t('inventory')} num={inUnits(stockNumAllShop, unit)} />
          <Figure title={t('soldNum')} num={salesNumAllShop} />
        </View>
      ) : null}
    </Touchable>
  );
});

/** Nothing where it isn't known: what other shops sell isn't for everybody. */
function Figure({ title, num }: { title: string; num?: number | string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (num === undefined) return null;
  return (
    <Text style={styles.note}>
      {title} <Text style={styles.num}>{num}</Text>
    </Text>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    frame: {
      marginHorizontal: 10,
      marginTop: 8,
      borderRadius: 8,
      overflow: 'hidden',
      boxShadow: '0 1px 4px #0000000f',
    },
    card: {
      minHeight: CARD_HEIGHT - 8,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      padding: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: 6, overflow: 'hidden' },
    video: {
      ...text.caption,
      borderRadius: 4,
      overflow: 'hidden',
      paddingHorizontal: 5,
      position: 'absolute',
      left: 4,
      bottom: 4,
      color: '#ffffff',
      backgroundColor: '#00000080',
    },
    texts: { flex: 1, gap: 4 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    wrapped: { flexWrap: 'wrap' },
    title: { flexShrink: 1, flexGrow: 1 },
    name: { ...text.name, flexShrink: 1, flexGrow: 1 },
    code: { ...text.note, flexShrink: 1, flexGrow: 1 },
    brand: { ...text.note, flexShrink: 1, textAlign: 'right' },
    price: { ...text.amount, flexGrow: 1 },
    date: text.caption,
    note: text.note,
    figures: { gap: 2 },
    numbers: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 12 },
    num: { color: colors.qk_primaryInfoColor, fontWeight: '500' },
  });
}
