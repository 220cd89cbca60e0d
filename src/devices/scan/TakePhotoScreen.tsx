/*
 * Shows either the live camera or the photo just taken, and `photo` alone decides which. Without a
 * photo the two buttons mean shoot and leave the page; with one they mean hand it over and take
 * another. A photo that is turned down is removed from the device, while one that is confirmed
 * goes to the `callBack` in the route's params, and its file with it.
 */
import { useIsFocused } from '@react-navigation/native';
import { type ComponentRef, useRef, useState } from 'react';
import { Image, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { IconFont } from '../../components/icons/IconFont';
import { showError } from '../../components/popup/showError';
import { useIsForeground } from '../../components/scan/useIsForeground';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { localFile } from '../../platform/localFile';
import { PhotoCamera, takePhoto } from '../../platform/PhotoCamera';

/**
 * Each entry pins a square to one corner of the picture and draws just the two borders that meet
 * there, so that together they mark a frame without closing it.
 */
const CORNERS = [
  { top: 0, left: 0, borderTopWidth: 3, borderLeftWidth: 3 },
  { top: 0, right: 0, borderTopWidth: 3, borderRightWidth: 3 },
  { bottom: 0, left: 0, borderBottomWidth: 3, borderLeftWidth: 3 },
  { bottom: 0, right: 0, borderBottomWidth: 3, borderRightWidth: 3 },
];

/** Takes a photo of a paper. Whoever opened the page gets it once the user finds it good. */
export function TakePhotoScreen({
  navigation,
  route,
}: ScreenProps<{ callBack: (photoPath: string) => void }>) {
  const { top, bottom } = useSafeAreaInsets();
  const camera = useRef<ComponentRef<typeof PhotoCamera>>(null);
  // The path of the photo that waits for an answer; `undefined` means that the camera is on.
  const [photo, setPhoto] = useState<string>();
  // Set when the camera can't be mounted and not taken back while the page is open. It takes the
  // camera away, changes the hint and disables the shutter button; cancel still works.
  const [isMissing, setMissing] = useState(false);
  // The camera is mounted just while the app is in front and this page has the focus, so it is not
  // held behind another page or in the background.
  const isForeground = useIsForeground();
  const isFocused = useIsFocused();

  async function shoot() {
    // The ref is empty while no camera is mounted, for instance right after the app has come back;
    // a press then does nothing.
    if (camera.current) setPhoto(await takePhoto(camera.current));
  }

  function confirm() {
    // The same button shoots first and confirms later. A failed shot is shown to the user and
    // leaves `photo` unset, so he can press again.
    if (!photo) return shoot().catch(showError);
    // Back first, then the call: if the receiver opens a page of its own, going back afterwards
    // would close that one instead of this.
    navigation.goBack();
    route.params.callBack(photo);
  }

  function cancel() {
    if (!photo) return navigation.goBack();
    // Nobody else has been given this path yet, so the file would stay behind if it weren't
    // removed here. Clearing `photo` brings the camera back.
    localFile.remove(photo);
    setPhoto(undefined);
  }

  return (
    <View style={[styles.screen, { paddingTop: top + 14, paddingBottom: bottom }]}>
      <View style={styles.picture}>
        {photo ? (
          <Image source={{ uri: photo }} style={StyleSheet.absoluteFill} resizeMode="contain" />
        ) : null}
        {!photo && !isMissing && isForeground && isFocused ? (
          <PhotoCamera
            ref={camera}
            style={StyleSheet.absoluteFill}
            facing="back"
            onMountError={() => setMissing(true)}
          />
        ) : null}
        {photo ? null : (
          <View style={styles.hint} pointerEvents="none">
            <IconFont name="ic_photo" size={28} color="#FFF" />
            <Text style={styles.text}>{t(isMissing ? 'noCameraForPhoto' : 'holdPaperFlat')}</Text>
          </View>
        )}
        {CORNERS.map((corner, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they stay where they are
          <View key={index} style={[styles.corner, corner]} pointerEvents="none" />
        ))}
      </View>
      <View style={styles.buttons}>
        <TouchableOpacity style={styles.cancel} accessibilityRole="button" onPress={cancel}>
          <Text style={styles.text}>{t(photo ? 'takeAgain' : 'cancel')}</Text>
        </TouchableOpacity>
        <ConfirmButton
          style={styles.confirm}
          text={t(photo ? 'confirm' : 'takePhotos')}
          disabled={isMissing}
          onClick={confirm}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, paddingHorizontal: 14, backgroundColor: '#000' },
  picture: { flex: 1, marginBottom: 44 },
  corner: { position: 'absolute', width: 28, height: 28, borderColor: '#FFF' },
  hint: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 8,
    padding: 24,
  },
  text: { textAlign: 'center', fontSize: ScreenScale.fontSize(15), color: '#FFF' },
  buttons: { flexDirection: 'row', justifyContent: 'center', gap: 16, paddingBottom: 20 },
  cancel: {
    width: 128,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    borderWidth: 1,
    borderColor: '#FFF',
  },
  confirm: { width: 195 },
});
