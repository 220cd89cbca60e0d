import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { UseGuideView } from '../../../components/guide/UseGuideView';
import { EmptyView } from '../../../components/list/EmptyView';
import { List } from '../../../components/list/List';
import { RefreshState } from '../../../components/list/RefreshState';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { SwipeRow } from '../../../components/list/SwipeRow';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { couponsText } from '../../../core/texts/couponsText';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { CouponCard } from '../CouponCard';
import { BasicCoupon } from './BasicCoupon';
import { byKind, type GivenCoupon, isHeld, totalNum } from './GivenCoupon';
import { CouponStatus, type HeldCoupon } from './HeldCoupon';

interface Props {
  title?: string;
  coupons: readonly GivenCoupon[];
  /** Given where the user may take coupons back. */
  onVoid?: (coupon: HeldCoupon) => void;
}

/** The coupons that one bill brings its customer. */
export function GivenCouponsPage({ title = t('billCoupons'), coupons, onVoid }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();

  const renderRow = ({ item }: { item: GivenCoupon }) => {
    if (!isHeld(item)) {
      return (
        <CouponCard coupon={item}>
          <Text style={styles.count}>{couponsText(item.num ?? 1)}</Text>
        </CouponCard>
      );
    }
    const action = {
      text: t('cancellation'),
      onPress: () => onVoid?.(item),
    };
    return (
      <SwipeRow rightActions={[action]} disabled={!onVoid || item.flag !== CouponStatus.Unused}>
        <BasicCoupon coupon={item} />
      </SwipeRow>
    );
  };

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView>
        {onVoid ? (
          <UseGuideView
            title={t('swipeLeftToVoidCoupon')}
            storageKey="coupleCouponScreen"
            rowCount={coupons.length}
          />
        ) : null}
        <List
          data={byKind(coupons)}
          keyExtractor={({ id }, index) => String(id ?? index)}
          refreshState={RefreshState.NoMoreData}
          headFreshEnable={false}
          footerNoMoreDataText={coupons.length ? t('noMoreCoupons') : ''}
          ListEmptyComponent={<EmptyView desc={t('noMoreCouponsInfo')} />}
          contentContainerStyle={coupons.length ? styles.list : undefined}
          ItemSeparatorComponent={Gap}
          renderItem={renderRow}
        />
        <View style={[styles.bar, { paddingBottom: bottom }]}>
          <Text style={styles.sum}>
            {t('sum1') + t('colon')}
            <Text style={styles.total}>{totalNum(coupons)}</Text>
            {` ${t('couponsUnit', { num: totalNum(coupons) })}`}
          </Text>
        </View>
      </DuoContentSafeAreaView>
    </Page>
  );
}

const Gap = () => <SeparatorLine height={10} transparent />;

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    list: { padding: 10 },
    count: {
      ...text.body,
      padding: 14,
      textAlign: 'right',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    bar: {
      minHeight: 49,
      alignItems: 'flex-end',
      justifyContent: 'center',
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sum: text.body,
    total: text.amount,
  });
}
