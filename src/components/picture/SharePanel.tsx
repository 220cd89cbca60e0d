/*
 * Collects the ways open to this device, draws a button for each and puts cancel below them.
 * Saving is offered in every case; the chat needs a card function and an installed application,
 * sharing a device that can share, and copying a link. A tap on a way goes through one function,
 * which runs it and closes the popup unless the way returned false or threw. Cancel closes the
 * popup directly.
 */
import { setStringAsync } from 'expo-clipboard';
import { type ReactNode, type RefObject, useContext, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '../../core/texts/i18n';
import { type MiniProgramCard, SharePlatform, ShareSvc } from '../../platform/ShareSvc';
import { Touchable } from '../form/Touchable';
import { ActionItem } from '../icons/ActionItem';
import type { IconName } from '../icons/IconFontSet';
import { PopupContext } from '../popup/ModalContainer';
import { showError } from '../popup/showError';
import { Toast } from '../popup/Toast';
import { withLoading } from '../popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { linkLimit } from './linkLimit';
import { useCanShare } from './useCanShare';
import { saveView, shareView } from './viewPicture';

interface Props {
  /** Is saved, and shared where no link says as much. */
  picture: RefObject<View | null>;
  link?: { title: string; url: string };
  /** What a chat gets where this device can reach one: the picture, if there is no such card. */
  miniProgram?: () => Promise<MiniProgramCard | undefined>;
  /** Stands above the ways. */
  children?: ReactNode;
}

/**
 * Takes an Error, a text or nothing; an empty message gives way to the general one.
 */
function tellFailure(isShared: boolean, error?: Error | string) {
  if (!isShared) Toast.show((error instanceof Error ? error.message : error) || t('shareFail'));
}

/** The lower part of a sheet: the ways by which this device brings something to others. */
export function SharePanel({ picture, link, miniProgram, children }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const popup = useContext(PopupContext);
  const { bottom } = useSafeAreaInsets();
  const canShare = useCanShare();
  // False until the answer comes, so the chat may join the other ways a moment later.
  const [hasWechat, setHasWechat] = useState(false);
  const limit = linkLimit(link?.url);

  useEffect(() => {
    ShareSvc.isInstall(SharePlatform.wechat, setHasWechat);
  }, []);

  // Each entry holds icon, title and action. The order of the pushes is the order on screen, and
  // the icon's name is also the React key, so no two ways may share one.
  const ways: [IconName, string, () => unknown][] = [];
  if (miniProgram && hasWechat) {
    const send = async () => {
      const card = await withLoading(miniProgram);
      // The card function may come back with nothing, and then the picture is sent. The result is
      // returned because it decides whether the popup closes.
      return card ? ShareSvc.shareMiniProgram(card, tellFailure) : shareView(picture);
    };
    ways.push(['denglu_weixin', t('wechatChat'), send]);
  }
  if (canShare) {
    // Undefined without a link, which makes the way below share the picture.
    const content = link && { shareUrlLink: link.url, shareTitle: link.title };
    const share = () =>
      content ? ShareSvc.shareUrlLink(content, tellFailure) : shareView(picture);
    ways.push(['ic_share', t('share'), share]);
  }
  ways.push(['ic_image', t('saveToAlbum'), () => saveView(picture)]);
  if (link) {
    // If the clipboard refuses, the success message is skipped and the error surfaces in take.
    // Otherwise this returns undefined, which closes the popup.
    const copy = async () => {
      await setStringAsync(link.url);
      Toast.success(t('copyLinkSuccess'));
    };
    ways.push(['fuzhi', t('copyLink'), copy]);
  }

  // What couldn't be saved can still go another way.
  async function take(way: () => unknown) {
    try {
      // Compared with false itself, since a way that returns nothing has done its work. Awaiting
      // also works for a way that returns no promise.
      if ((await way()) !== false) await popup.close();
    } catch (error) {
      // A way that throws skips the closing above, so the sheet stays open below the message.
      showError(error);
    }
  }

  // The bottom inset is added as padding, which keeps cancel clear of the system's bar at the
  // lower edge.
  return (
    <View style={[styles.panel, { paddingBottom: bottom }]}>
      {children}
      {limit ? <Text style={styles.note}>{t(limit)}</Text> : null}
      <View style={styles.ways}>
        {ways.map(([name, title, way]) => (
          <ActionItem
            key={name}
            style={styles.way}
            title={title}
            iconConfig={{ name, size: 26, color: theme.colors.qk_primaryColor }}
            onPress={() => take(way)}
          />
        ))}
      </View>
      <Touchable style={styles.cancel} accessibilityRole="button" onPress={() => popup.close()}>
        <Text style={styles.cancelText}>{t('cancel')}</Text>
      </Touchable>
    </View>
  );
}

/**
 * With a minimum width of 80, four ways need 320 and still fit beside each other on a screen 390
 * wide.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    panel: {
      width: '100%',
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    note: { ...texts(theme).note, paddingHorizontal: 16, paddingTop: 12, textAlign: 'center' },
    ways: { flexDirection: 'row', justifyContent: 'space-evenly', paddingVertical: 16 },
    way: { minWidth: 80, minHeight: 64, justifyContent: 'center' },
    cancel: {
      height: 50,
      alignItems: 'center',
      justifyContent: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    cancelText: texts(theme).name,
  });
}
