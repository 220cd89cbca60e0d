import { setStringAsync } from 'expo-clipboard';
import { useContext, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { KZImageView } from '../../components/picture/KZImageView';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { saveView } from '../../components/picture/viewPicture';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { track } from '../../core/track';
import { downloadShareImage } from '../../platform/downloadShareImage';
import { ShareSvc } from '../../platform/ShareSvc';
import { SHARE } from './AiTryOnConstants';

interface Props {
  shareId: string;
  /** Where the goods are seen without the mini program. */
  wxUrl?: string;
  shopName: string;
  imageUrl?: string;
  sharedGoodsName: string;
  sharedGoodsPrice: string;
  shareMiniProgramType: string;
  shareUserName: string;
}

function ModalContainer(props: Props) {
  const { shareId, wxUrl = '', shopName, imageUrl = '', sharedGoodsName, sharedGoodsPrice } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const popup = useContext(PopupContext);
  const { bottom } = useSafeAreaInsets();
  const poster = useRef<View>(null);

  async function sendToChat() {
    const isInstalled = await new Promise<boolean>((resolve) =>
      ShareSvc.isInstall(SHARE.PLATFORM_WECHAT, resolve),
    );
    if (!isInstalled) return Toast.show(t('jumpFailCheckWechat'));
    const hdImageDataFilePath = await withLoading(() => downloadShareImage(imageUrl));
    await popup.close();
    const card = {
      title: SHARE.CARD_TITLE_TPL.replace('%d', '1'),
      desc: SHARE.DESC,
      hdImageDataFilePath,
      path: `${SHARE.PATH_BASE}?shareId=${encodeURIComponent(shareId)}`,
      userName: props.shareUserName,
      miniProgramType: props.shareMiniProgramType,
      webpageUrl: wxUrl || SHARE.WEBPAGE_URL,
      thumImageUrl: imageUrl || SHARE.THUMB_URL,
    };
    ShareSvc.shareMiniProgram(card, () => undefined);
    track('UA_AI_TRY_ON_SHARE');
  }

  async function copy() {
    await setStringAsync(wxUrl);
    Toast.success(t('copyLinkSuccess'));
  }

  const targets: [IconName, string, () => Promise<unknown>][] = [
    ['denglu_weixin', t('wechatChat'), sendToChat],
    ['ic_image', t('saveToAlbum'), () => saveView(poster)],
    ['ic_share', t('copyLink'), copy],
  ];
  return (
    <View style={[styles.panel, { paddingBottom: bottom ? 45 : 10 }]}>
      <View style={styles.card}>
        <KZImageView style={styles.picture} source={imageUrl} userInteractionEnabled={false} />
        <Text style={styles.title} numberOfLines={1}>
          {sharedGoodsName}
        </Text>
        <Text style={styles.price}>{sharedGoodsPrice}</Text>
      </View>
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
      {/* What is saved has the code by which customers get there; nobody needs it here. */}
      <View style={styles.outside} pointerEvents="none" aria-hidden>
        <View ref={poster} collapsable={false} style={styles.poster}>
          <KZImageView style={styles.small} source={imageUrl} userInteractionEnabled={false} />
          <Text style={styles.posterTitle}>{sharedGoodsName}</Text>
          <KZQRCodeImage value={wxUrl} size={120} />
          <Text style={styles.subtitle}>{t('aiTryOnScan', { shop: shopName })}</Text>
        </View>
      </View>
    </View>
  );
}

/** Hands one style to customers who may try it on. */
export const AiTryOnShareModal = {
  show(
    shareId = '',
    wxUrl?: string,
    shopName = '',
    imageUrl?: string,
    goodsName = '',
    goodsPrice = '',
    miniProgramType = '',
    userName = '',
  ) {
    PopupHost.show(
      <ModalContainer
        {...{ shareId, wxUrl, shopName, imageUrl }}
        sharedGoodsName={goodsName}
        sharedGoodsPrice={goodsPrice}
        shareMiniProgramType={miniProgramType}
        shareUserName={userName}
      />,
      {
        maskClosable: true,
        animation: true,
        animationIn: 'slideInUp',
        animationOut: 'slideOutDown',
        containerStyle: { justifyContent: 'flex-end' },
      },
    );
  },
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The poster is a picture for others: it looks the same on a dark screen.
  return StyleSheet.create({
    panel: {
      width: '100%',
      maxWidth: 640,
      alignSelf: 'center',
      borderTopLeftRadius: 15,
      borderTopRightRadius: 15,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    card: {
      width: 327,
      maxWidth: '100%',
      height: 413,
      alignSelf: 'center',
      alignItems: 'center',
      gap: 6,
      marginTop: 12,
      paddingHorizontal: 42,
      paddingVertical: 12,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 243, height: 320, borderRadius: 8 },
    title: { ...text.body, fontWeight: '500' },
    subtitle: { ...text.caption, color: '#666666', textAlign: 'center' },
    price: { ...text.title, fontSize: 20, color: '#FF5543' },
    targets: {
      height: 120,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: '15%',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
    target: { minWidth: 72, minHeight: 64, alignItems: 'center', justifyContent: 'center', gap: 8 },
    targetText: text.caption,
    cancel: { height: 40, marginTop: 6, alignItems: 'center', justifyContent: 'center' },
    cancelText: text.link,
    outside: {
      position: 'absolute',
      bottom: -500,
      width: '100%',
      height: 400,
      alignItems: 'center',
      justifyContent: 'center',
    },
    poster: { width: 280, alignItems: 'center', gap: 10, padding: 16, backgroundColor: '#FFFFFF' },
    small: { width: 180, height: 180, borderRadius: 8 },
    posterTitle: { ...text.heading, color: '#222222', textAlign: 'center' },
  });
}
