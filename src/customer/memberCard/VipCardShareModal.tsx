import { setStringAsync } from 'expo-clipboard';
import { useContext, useRef } from 'react';
import { Image, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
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
import { t } from '../../core/i18n';
import { SharePlatform, ShareSvc } from '../../platform/ShareSvc';
import type { DefaultCardModel } from './CardModel';

interface Props {
  card: DefaultCardModel;
  shareURL: string;
  shareId: string;
  /** As a mini program instead of a link. */
  isMini: boolean;
}

const tellFailure = (isShared: boolean, error?: Error | string) => {
  if (!isShared) Toast.show((error instanceof Error ? error.message : error) || t('shareFail'));
};

const isWechatInstalled = () =>
  new Promise<boolean>((resolve) => ShareSvc.isInstall(SharePlatform.wechat, resolve));

/** The card's poster with the code by which customers take it, and where it can go. */
export const VipCardShareModal = {
  show: (props: Props) =>
    PopupHost.show(<ShareSheet {...props} />, {
      maskClosable: true,
      animation: true,
      animationIn: 'slideInUp',
      animationOut: 'slideOutDown',
      containerStyle: { justifyContent: 'flex-end' },
    }),
};

function ShareSheet({ card, shareURL, shareId, isMini }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const popup = useContext(PopupContext);
  const { width } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const poster = useRef<View>(null);
  const { background, hasLogo, shopLogo, shopName = '' } = card;

  async function sendToChat() {
    if (!(await isWechatInstalled())) return Toast.show(t('jumpFailUninstallWechat'));
    await popup.close();
    if (!isMini) {
      return ShareSvc.shareUrlLink({ shareUrlLink: shareURL, shareTitle: shopName }, tellFailure);
    }
    const { account, picture } = AppConfig.couponMiniProgram;
    ShareSvc.shareMiniProgram(
      {
        title: shopName,
        desc: '',
        webpageUrl: shareURL,
        thumImageUrl: picture,
        path: `client/pages/vip_card/index?shareId=${shareId}`,
        userName: account,
        miniProgramType: AppConfig.IS_PRODUCT_ENV ? '0' : '2',
        hdImageDataFilePath: '',
      },
      tellFailure,
    );
  }

  async function save() {
    if (await saveView(poster)) await popup.close();
  }

  async function copy() {
    await setStringAsync(shareURL);
    Toast.success(t('copyLinkSuccess'));
  }

  const targets: [IconName, string, () => Promise<unknown>][] = [
    ['denglu_weixin', t('wechatChat'), sendToChat],
    ['ic_image', t('saveToAlbum'), save],
    ['ic_share', t('copyLink'), copy],
  ];
  return (
    <View style={[styles.sheet, { width }]} pointerEvents="box-none">
      <View ref={poster} collapsable={false} style={styles.poster}>
        <View style={styles.card}>
          {background ? (
            <Image style={StyleSheet.absoluteFill} source={{ uri: background }} />
          ) : null}
          {hasLogo ? <Image style={styles.logo} source={shopLogo} /> : null}
          <Text style={styles.name} numberOfLines={1}>
            {shopName}
          </Text>
        </View>
        <KZQRCodeImage value={shareURL} size={150} />
        <Text style={styles.hint}>{t('scanToGetCard')}</Text>
      </View>
      <View style={[styles.panel, { paddingBottom: bottom }]}>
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

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The poster is a picture for others: it looks the same on a dark screen.
  return StyleSheet.create({
    sheet: { alignItems: 'center', gap: 20 },
    poster: {
      width: 300,
      alignItems: 'center',
      gap: 14,
      padding: 18,
      borderRadius: 12,
      backgroundColor: '#FFFFFF',
    },
    card: {
      width: 264,
      height: 160,
      flexDirection: 'row',
      gap: 10,
      padding: 14,
      overflow: 'hidden',
      borderRadius: 10,
      backgroundColor: '#2B2D42',
    },
    logo: { width: 36, height: 36, borderRadius: 18 },
    name: { ...text.heading, flex: 1, marginTop: 8, color: '#FFFFFF' },
    hint: { ...text.note, color: '#666666' },
    panel: {
      width: '100%',
      maxWidth: 640,
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    targets: { flexDirection: 'row', justifyContent: 'space-around', paddingVertical: 16 },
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
