import { useEventListener } from 'expo';
import { useVideoPlayer, VideoView } from 'expo-video';
import { useContext, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { AppStorage } from '../../core/AppStorage';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { Picture } from '../../platform/Picture';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { BackPress } from '../popup/BackPress';
import { PopupContext } from '../popup/ModalContainer';
import { PopupHost } from '../popup/PopupHost';
import { Toast } from '../popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  title: string;
  url: string;
  /** Stands there until the film runs. */
  posterUrl?: string;
  /** Under which the statistics know it. */
  event?: Parameters<typeof track>[0];
  /** Keeps that it was watched to its end. */
  saveToStorage?: boolean;
  /** The user wanted to see it, and can close it before its end. */
  closeable?: boolean;
}

/** Where it is kept that the film on purchases was seen. */
export const VIDEO_SEEN = { key: 'purVideoPlayEnd' };

function PreviewVideoContent(props: Props) {
  const { title, url, posterUrl, event, saveToStorage, closeable } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { width, height } = useWindowDimensions();
  const [hasEnded, setEnded] = useState(false);
  const [isRunning, setRunning] = useState(false);
  const player = useVideoPlayer(url, (started) => started.play());
  const videoWidth = width > height ? 0.6 * height : 0.8 * width;

  function close(step: string) {
    if (event) track(event, { step });
    return popup.close();
  }

  useEventListener(player, 'playToEnd', () => {
    setEnded(true);
    if (saveToStorage) AppStorage.save({ ...VIDEO_SEEN, data: true }).catch(() => undefined);
    player.replay();
  });
  useEventListener(player, 'statusChange', ({ status }) => {
    if (status === 'readyToPlay') setRunning(true);
    if (status !== 'error') return;
    close('视频播放失败');
    if (closeable) Toast.show(t('filmFailed'));
  });

  return (
    <View style={styles.column}>
      <BackPress onBack={() => (closeable || hasEnded) && close('关闭视频')} />
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <View style={{ width: videoWidth, height: 1.36 * videoWidth }}>
        <VideoView
          // A browser's player has a type of its own.
          player={player as never}
          nativeControls={false}
          contentFit="contain"
          style={styles.film}
        />
        {posterUrl && !isRunning ? (
          <Picture source={{ uri: posterUrl }} style={StyleSheet.absoluteFill} />
        ) : null}
      </View>
      <Touchable
        role="button"
        aria-label={t('close')}
        hitSlop={8}
        style={styles.close}
        onPress={() => close('关闭视频')}
      >
        {closeable || hasEnded ? <IconFont name="ic_close2" size={28} color="#ffffff" /> : null}
      </Touchable>
    </View>
  );
}

/** A short film on how something is done, above everything. */
export const PreviewVideo = {
  show: (props: Props) =>
    PopupHost.show(<PreviewVideoContent {...props} />, { maskClosable: false }),
};

function getStyles(theme: Theme) {
  return StyleSheet.create({
    column: { alignItems: 'center', gap: 16 },
    title: { ...texts(theme).title, color: '#ffffff' },
    // A browser would show it in its own size otherwise.
    film: { width: '100%', height: '100%' },
    close: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  });
}
