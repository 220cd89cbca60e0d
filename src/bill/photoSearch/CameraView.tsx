import { observer } from 'mobx-react-lite';
import { type ComponentRef, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { CameraButton } from '../../components/picture/CameraButton';
import {
  requestCameraPermission,
  requestPhotoLibraryPermission,
} from '../../components/picture/devicePermissions';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { useIsForeground } from '../../components/scan/useIsForeground';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { t } from '../../core/texts/i18n';
import { imagePicker } from '../../platform/imagePicker';
import { PhotoCamera, takePhoto } from '../../platform/PhotoCamera';
import type { AddGoodsByImageStore } from './AddGoodsByImageStore';

interface Props {
  store: AddGoodsByImageStore;
  onParseSuccess: () => void;
}

/** Takes a photo, or one from the album, and looks for such goods. */
export const CameraView = observer(function CameraView({ store, onParseSuccess }: Props) {
  const { bottom } = useSafeAreaInsets();
  const camera = useRef<ComponentRef<typeof PhotoCamera>>(null);
  const [state, setState] = useState<'waiting' | 'ready' | 'missing'>('waiting');
  const [isTorchOn, setIsTorchOn] = useState(false);
  const isForeground = useIsForeground();

  useEffect(() => {
    requestCameraPermission().then((answer) =>
      setState(answer === 'granted' ? 'ready' : 'missing'),
    );
    return () => store.stop();
  }, [store]);

  async function look(photo: string | undefined) {
    if (photo && (await store.search(photo))) onParseSuccess();
  }

  async function shoot() {
    try {
      if (camera.current) await look(await takePhoto(camera.current));
    } catch (error) {
      showError(error);
    }
  }

  async function choose() {
    const answer = await requestPhotoLibraryPermission();
    if (answer !== 'granted' && answer !== 'limited') return AppAlert.alert(t('giveAlbumPre'));
    try {
      await look(await imagePicker.openPicker());
    } catch (error) {
      showError(error);
    }
  }

  return (
    <View style={styles.page}>
      {state === 'ready' && isForeground ? (
        <PhotoCamera
          ref={camera}
          style={StyleSheet.absoluteFill}
          facing="back"
          enableTorch={isTorchOn}
          onMountError={() => setState('missing')}
        />
      ) : null}
      <View style={styles.middle} pointerEvents="none">
        {state === 'missing' ? <Text style={styles.tip}>{t('noCameraForPhoto')}</Text> : null}
        {store.isSearching ? <ActivityIndicator size="large" color="#FFF" /> : null}
      </View>
      <Text style={styles.tip}>{t('photoSearchTip')}</Text>
      <View style={[styles.bar, { marginBottom: bottom + 30 }]}>
        <CameraButton icon="ic_image" title={t('album')} onPress={choose} />
        <DebouncedTouchable
          style={styles.ring}
          disabled={state !== 'ready'}
          accessibilityRole="button"
          accessibilityLabel={t('takePhotos')}
          onPress={shoot}
        >
          <View style={styles.shutter} />
        </DebouncedTouchable>
        <CameraButton icon="ic_eye" title={t('torch')} onPress={() => setIsTorchOn(!isTorchOn)} />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#000' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  tip: {
    marginBottom: 16,
    paddingHorizontal: 30,
    textAlign: 'center',
    fontSize: ScreenScale.fontSize(13),
    color: '#FFF',
  },
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  ring: {
    width: 68,
    height: 68,
    marginHorizontal: 35,
    padding: 4,
    borderRadius: 34,
    borderWidth: 2,
    borderColor: '#FFF',
  },
  shutter: { flex: 1, borderRadius: 30, backgroundColor: '#FFF' },
});
