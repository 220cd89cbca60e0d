import { useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SlideModal } from '../../components/picker/SlideModal';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { SharePanel } from '../../components/picture/SharePanel';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { couponLimit, couponPeriod, couponWorth } from './couponTerms';
import type { SharedCoupon } from './prepareShare';
import { shopNames } from './shopNames';

/** Opens the coupon's page in the mini program in which customers claim it. */
function miniProgramCard(shareId: string) {
  const { account, picture } = AppConfig.couponMiniProgram;
  return {
    title: t('claimCoupon'),
    desc: '',
    webpageUrl: AppConfig.commonWebDocUrl,
    thumbImageUrl: picture,
    path: `client/pages/get_coupons/index?shareId=${shareId}`,
    userName: account,
    miniProgramType: AppConfig.IS_PRODUCT_ENV ? '0' : '2',
    hdImageDataFilePath: '',
  };
}

/** A coupon's card, which goes to customers as it stands there. */
function CouponShareSheet({ coupon, shareId, shareUrl }: SharedCoupon) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const card = useRef<View>(null);
  const miniProgram = async () =>
    (await AppMarketConfig.getIsAloneDeploy()) ? undefined : miniProgramCard(shareId);

  return (
    <View style={styles.sheet} pointerEvents="box-none">
      <View ref={card} collapsable={false} style={styles.card}>
        <Text style={styles.shop}>{stores.commonStore.shopDetail?.name}</Text>
        <Text style={styles.worth}>{couponWorth(coupon)}</Text>
        <Text style={styles.limit}>{couponLimit(coupon)}</Text>
        <Text style={styles.title}>{coupon.title}</Text>
        <KZQRCodeImage value={shareUrl} size={132} />
        <Text style={styles.detail}>{t('scanToClaimCoupon')}</Text>
        <Text style={styles.detail}>{couponPeriod(coupon)}</Text>
        <Text style={styles.detail}>
          {`${t('applicableStores')}: ${shopNames(coupon.chainOrgs)}`}
        </Text>
      </View>
      <SharePanel
        picture={card}
        link={{ title: coupon.title, url: shareUrl }}
        miniProgram={miniProgram}
      >
        <Text style={styles.heading}>{t('shareCoupon')}</Text>
      </SharePanel>
    </View>
  );
}

export const showCouponShareSheet = (shared: SharedCoupon) =>
  SlideModal.show(<CouponShareSheet {...shared} />, { slideModalType: 'bottom' });

const RED = '#cb361f';
const DARK = '#333333';

function getStyles(theme: Theme) {
  const text = texts(theme);
  // The card is a picture for others: it looks the same on a dark screen.
  return StyleSheet.create({
    sheet: { alignItems: 'center', gap: 20 },
    card: {
      width: 280,
      alignItems: 'center',
      gap: 8,
      padding: 20,
      borderRadius: 12,
      backgroundColor: '#FFFFFF',
    },
    shop: { ...text.name, color: DARK },
    worth: { ...text.figure, fontSize: 40, color: RED },
    limit: { ...text.body, color: RED },
    title: { ...text.heading, textAlign: 'center', color: DARK },
    detail: { ...text.caption, textAlign: 'center', color: '#666666' },
    heading: { ...text.heading, paddingTop: 14, textAlign: 'center' },
  });
}
