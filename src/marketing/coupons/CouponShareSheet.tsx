import { useContext, useRef } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { saveView } from '../../components/picture/viewPicture';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { AppMarketConfig } from '../../core/AppMarketConfig';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { captureView } from '../../platform/captureView';
import { SharePlatform, ShareSvc } from '../../platform/ShareSvc';
import { couponLimit, couponPeriod, couponWorth } from './couponTerms';
import type { SharedCoupon } from './prepareShare';
import { shopNames } from './shopNames';

const isWechatInstalled = () =>
  new Promise<boolean>((resolve) => ShareSvc.isInstall(SharePlatform.wechat, resolve));

/** Opens the coupon's page in the mini program in which customers claim it. */
function miniProgramCard(shareId: string) {
  const { account, picture } = AppConfig.couponMiniProgram;
  return {
    title: t('claimCoupon'),
    desc: '',
    webpageUrl: AppConfig.commonWebDocUrl,
    thumImageUrl: picture,
    path: `client/pages/get_coupons/index?shareId=${shareId}`,
    userName: account,
    miniProgramType: AppConfig.IS_PRODUCT_ENV ? '0' : '2',
    hdImageDataFilePath: '',
  };
}

/** Where a captured card goes in WeChat. */
const ShareTo = { chat: 1, moments: 2 } as const;

const tellFailure = (isShared: boolean, error?: Error | string) => {
  if (!isShared) Toast.show((error instanceof Error ? error.message : error) || t('shareFail'));
};

/** A coupon's card, which goes to customers as it stands there. */
function CouponShareSheet({ coupon, shareId, shareUrl }: SharedCoupon) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const popup = useContext(PopupContext);
  const { width } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const card = useRef<View>(null);

  async function share(type: number) {
    const isCard = type === ShareTo.chat && !(await AppMarketConfig.getIsAloneDeploy());
    if (!(await isWechatInstalled())) return Toast.show(t('jumpFailUninstallWechat'));
    const shareImgUrl = isCard ? '' : await captureView(card);
    await popup.close();
    if (isCard) ShareSvc.shareMiniProgram(miniProgramCard(shareId), tellFailure);
    else ShareSvc.shareLocalImage({ shareImgUrl }, tellFailure);
  }

  async function save() {
    if (await saveView(card)) await popup.close();
  }

  const targets: [IconName, string, () => Promise<unknown>][] = [
    ['denglu_weixin', t('wechatChat'), () => share(ShareTo.chat)],
    ['ic_share', t('wechatMoments'), () => share(ShareTo.moments)],
    ['ic_image', t('saveToAlbum'), save],
  ];
  return (
    <View style={[styles.sheet, { width }]} pointerEvents="box-none">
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
      <View style={[styles.panel, { paddingBottom: bottom }]}>
        <Text style={styles.heading}>{t('shareCoupon')}</Text>
        <View style={styles.targets}>
          {targets.map(([icon, title, run]) => (
            <Touchable
              key={icon}
              style={styles.target}
              accessibilityRole="button"
              onPress={() => run().catch(showError)}
            >
              <IconFont name={icon} size={26} color={theme.colors.qk_primaryColor} />
              <Text style={styles.targetText}>{title}</Text>
            </Touchable>
          ))}
        </View>
        <Touchable style={styles.cancel} accessibilityRole="button" onPress={() => popup.close()}>
          <Text style={styles.cancelText}>{t('cancel')}</Text>
        </Touchable>
      </View>
    </View>
  );
}

export const showCouponShareSheet = (shared: SharedCoupon) =>
  PopupHost.show(<CouponShareSheet {...shared} />, {
    maskClosable: true,
    animation: true,
    animationIn: 'slideInUp',
    animationOut: 'slideOutDown',
    containerStyle: { justifyContent: 'flex-end' },
  });

const RED = '#E5305A';
const DARK = '#333333';

function getStyles(theme: Theme) {
  const { colors } = theme;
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
    panel: {
      width: '100%',
      maxWidth: 640,
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    heading: { ...text.heading, paddingVertical: 14, textAlign: 'center' },
    targets: { flexDirection: 'row', justifyContent: 'space-around', paddingBottom: 16 },
    target: { minWidth: 88, minHeight: 64, alignItems: 'center', justifyContent: 'center', gap: 8 },
    targetText: text.caption,
    cancel: {
      height: 50,
      alignItems: 'center',
      justifyContent: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    cancelText: text.name,
  });
}
