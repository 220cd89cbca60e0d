import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CheckBoxText } from '../../components/form/CheckBoxText';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Stepper } from '../../components/form/Stepper';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { SwipeRow } from '../../components/list/SwipeRow';
import { ModalDropdown } from '../../components/popup/ModalDropdown';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { couponsText } from '../../core/texts/couponsText';
import { type TextKey, t } from '../../core/texts/i18n';
import { bracketed } from '../../core/texts/punctuation';
import { askCouponCount } from '../coupons/askCouponCount';
import { CouponEndTag } from '../coupons/CouponEndTag';
import {
  type RewardCoupon,
  type RewardSettingItem,
  type RewardSettingsStore,
  rewardTexts,
  thresholdFault,
} from './RewardSettingsStore';
import { GIFT_TYPE, type GiftType, REWARD_TYPE } from './referralApi';
import { DELAY_DAYS_OPTIONS, delayText } from './rewardOptions';
import { WholeNumberField } from './WholeNumberField';

const MOST_COUPONS = 99;

const GIFT_TITLES: Record<GiftType, TextKey> = {
  coupon: 'giftCoupon',
  score: 'giftPoints',
  giftMoney: 'givenGiftMoney',
};

interface Props {
  store: RewardSettingsStore;
  item: RewardSettingItem;
  chooseCoupons: (item: RewardSettingItem) => void;
}

/** What a referrer gets for one kind of event. */
export const RewardCard = observer(function RewardCard({ store, item, chooseCoupons }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { title, subTitle } = rewardTexts[item.key];
  const isShare = item.key !== REWARD_TYPE.referral;
  const shareOf = t(item.key === REWARD_TYPE.consume ? 'spentMoney' : 'rechargePrincipal');

  const giftRow = (gift: GiftType, children: ReactNode) => (
    <View style={styles.row}>
      <CheckBoxText
        text={t(GIFT_TITLES[gift])}
        value={item[`${gift}Flag`]}
        onValueChange={() => store.change(item, { [`${gift}Flag`]: !item[`${gift}Flag`] })}
      />
      {item[`${gift}Flag`] ? <View style={styles.right}>{children}</View> : null}
    </View>
  );

  const amount = (gift: 'score' | 'giftMoney') => (
    <>
      {isShare ? <Text style={styles.label}>{shareOf}</Text> : null}
      <WholeNumberField
        title={`${t(title)} ${t(GIFT_TITLES[gift])}`}
        value={item[gift]}
        isPercent={isShare}
        onChange={(value) => store.change(item, { [gift]: value })}
      />
      {isShare ? <Text style={styles.label}>%</Text> : null}
    </>
  );

  return (
    <View style={styles.card}>
      <FormSwitchCell
        title={t(title)}
        style={styles.event}
        subTitleView={<Text style={styles.note}>{bracketed(t(subTitle))}</Text>}
        value={item.flag}
        onValueChange={(flag) => store.change(item, { flag })}
      />
      {item.flag ? (
        <>
          {isShare ? (
            <FormEditorCell
              type="num"
              showSeparator
              title={t(
                item.key === REWARD_TYPE.consume ? 'spendingThreshold' : 'rechargeThreshold',
              )}
              placeholder={t('pleaseInput')}
              value={item.threshold}
              onValueChangeCheck={(text) => {
                const fault = thresholdFault(text);
                return fault && t(fault);
              }}
              onValueChange={(threshold) => store.change(item, { threshold })}
            />
          ) : null}
          {giftRow(
            GIFT_TYPE.coupon,
            <Touchable
              style={styles.right}
              hitSlop={10}
              accessibilityRole="button"
              onPress={() => chooseCoupons(item)}
            >
              <Text style={styles.link}>{t('selCoupons')}</Text>
              <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
            </Touchable>,
          )}
          {item.coupon.map((coupon) => (
            <CouponRow key={coupon.couponId} {...{ store, item, coupon }} />
          ))}
          {stores.commonStore.useScore ? giftRow(GIFT_TYPE.score, amount('score')) : null}
          {giftRow(GIFT_TYPE.giftMoney, amount('giftMoney'))}
          {isShare ? (
            <View style={styles.row}>
              <Text style={styles.label}>{t('setRewardTime')}</Text>
              <ModalDropdown
                options={DELAY_DAYS_OPTIONS().map(({ title }) => title)}
                onSelect={(index) =>
                  store.change(item, { delayDays: DELAY_DAYS_OPTIONS()[index].delayDays })
                }
              >
                <View style={styles.right}>
                  <Text style={styles.value}>{delayText(item.delayDays)}</Text>
                  <IconFont name="ic_arrow_10_down" size={10} color={colors.qk_tertiaryInfoColor} />
                </View>
              </ModalDropdown>
            </View>
          ) : null}
        </>
      ) : null}
    </View>
  );
});

interface CouponRowProps extends Pick<Props, 'store' | 'item'> {
  coupon: RewardCoupon;
}

const CouponRow = observer(function CouponRow({ store, item, coupon }: CouponRowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { num, subTitle } = coupon;
  const change = (next: number) => store.onCouponNumChange(item, coupon, next);
  const remove = {
    text: t('labelDelete'),
    onPress: () => change(0),
  };
  return (
    <SwipeRow rightActions={[remove]}>
      <View style={[styles.row, styles.coupon]}>
        <Text style={styles.couponName} numberOfLines={1}>
          {subTitle}
        </Text>
        <CouponEndTag flag={store.couponFlags.get(coupon.couponId)} />
        <Touchable
          hitSlop={10}
          accessibilityRole="button"
          onPress={() => askCouponCount(t('couponsCount'), num, change)}
        >
          <Text style={styles.value}>{couponsText(num)}</Text>
        </Touchable>
        <Stepper
          num={num}
          maxNum={MOST_COUPONS}
          title={subTitle}
          onValueChange={(step) => change(num + step)}
        />
      </View>
    </SwipeRow>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: { marginBottom: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
      paddingLeft: 16,
      paddingRight: 16,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    right: { flexDirection: 'row', alignItems: 'center', gap: 6, flexShrink: 1 },
    label: text.label,
    event: { paddingVertical: 8 },
    note: text.note,
    value: text.value,
    link: text.link,
    coupon: { paddingLeft: 50 * ScreenScale.marginScale() },
    couponName: { ...text.body, flex: 1 },
  });
}
