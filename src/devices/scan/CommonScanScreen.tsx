/*
 * Brings together the ways of reading a code and hands them all to one scan run, made for the task
 * in the route. The camera's state and the user's choice decide whether the camera or the scanner
 * view is shown. The run also holds the problem that is displayed until the user goes on. When the
 * page is removed, the run is told to leave.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useReducer, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { CameraButton } from '../../components/picture/CameraButton';
import {
  requestCameraPermission,
  requestPhotoLibraryPermission,
} from '../../components/picture/devicePermissions';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import type { ScanTask } from '../../components/scan/ScanAdaptor';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { codesInPicture } from '../../platform/codesInPicture';
import { imagePicker } from '../../platform/imagePicker';
import { localFile } from '../../platform/localFile';
import { useScannedCodes } from '../useScannedCodes';
import { CameraScanScreen } from './CameraScanScreen';
import { codeTypes } from './codeTypes';
import { ScanGunScreen } from './ScanGunScreen';
import { ScanRun } from './ScanRun';

/**
 * Gives the order of the tabs. They are left out when only one mode is possible.
 */
const MODES = [
  { key: 'camera', title: 'scanWithCamera' },
  { key: 'gun', title: 'scanWithScanner' },
] as const;

/** Reads codes for whoever asked: with the camera or a scanner, typed, or from a picture. */
export const CommonScanScreen = observer(function CommonScanScreen({
  route,
  navigation,
}: ScreenProps<{ adaptor: ScanTask }>) {
  const { adaptor } = route.params;
  // Shuts every other way in: no tabs, no album, no scanner codes and no change to the scanner
  // view when the camera is missing.
  const { cameraOnly } = adaptor;
  const { top, bottom } = useSafeAreaInsets();
  // Has to outlive a render, since the problem on show belongs to it; only another task gets a new
  // run.
  const run = useMemo(() => new ScanRun(adaptor), [adaptor]);
  // While waiting for the permission, neither the picture nor the message about a missing camera
  // is shown. A camera that was ready can still turn out to be missing later.
  const [camera, setCamera] = useState<'waiting' | 'ready' | 'missing'>('waiting');
  const [chosenMode, setMode] = useState<'camera' | 'gun'>('camera');
  // Set by the camera once it is ready; until then there is no torch button.
  const [hasTorch, setHasTorch] = useState(false);
  const [isTorchOn, setIsTorchOn] = useState(false);
  // A plain counter: each call makes it rise by one, which has the camera view read its options
  // again.
  const [optionsVersion, readOptionsAgain] = useReducer((version: number) => version + 1, 0);
  const isMissing = camera === 'missing';
  // Worked out on each render, so the user's choice stays untouched. Without a camera, 'camera'
  // becomes 'gun'; a task for the camera only stays at 'camera' and shows the message about the
  // permission.
  const mode = isMissing && !cameraOnly ? 'gun' : chosenMode;

  useEffect(() => {
    // Every answer other than 'granted' is treated like a device without a camera.
    requestCameraPermission().then((answer) =>
      setCamera(answer === 'granted' ? 'ready' : 'missing'),
    );
  }, []);

  // The hook has to be called on each render, so a task for the camera only passes undefined
  // instead of skipping it.
  useScannedCodes(cameraOnly ? undefined : (code) => run.read(code));

  // Listens for the removal and not for the loss of focus, because the settings page covers this
  // one while the scan goes on. The returned function stops the listening when the run changes.
  useEffect(() => navigation.addListener('beforeRemove', () => run.leave()), [run, navigation]);

  async function readPicture() {
    const answer = await requestPhotoLibraryPermission();
    // Limited access is enough, as the user picks just one picture.
    if (answer !== 'granted' && answer !== 'limited') return AppAlert.alert(t('giveAlbumPre'));
    const picture = await imagePicker.openPicker();
    // Closing the picker without a choice is no error and ends here.
    if (!picture) return;
    // The reading is passed as a function, so that the run starts it and receives its outcome.
    await run.take(async () => {
      // Only the first code in the picture counts. A picture without one gives an empty string,
      // which still reaches the run as an answer, unlike the undefined for a page that was left.
      const [code = ''] = await codesInPicture(picture, codeTypes(adaptor));
      // Who has left meanwhile wants no answer.
      return navigation.isFocused() ? code : undefined;
    });
    // Only after the run has finished with it, since the reading needs the file.
    localFile.remove(picture);
  }

  // After each change the task is set up again, and then the version rises, whether that worked or
  // not: from 0 to 1, for example, which makes the camera view fetch the frame option anew.
  function openOptions() {
    // A scan that is cancelled goes on until its page closes.
    const onChange = () => adaptor.initSetup().then(readOptionsAgain, readOptionsAgain);
    // The camera view unmounts its camera while this page is in front and mounts it again on
    // return.
    navigation.navigate('CameraScanSettingScreen', { onChange });
  }

  // Later children lie over earlier ones, so the camera comes first and the controls follow.
  // `box-none` lets touches through the empty parts of a layer to what is beneath. The problem
  // sits above the bottom bar: with a safe area of 34 the bar starts at 64 and the problem at 146.
  return (
    <View style={styles.screen}>
      {mode === 'camera' && camera === 'ready' ? (
        <CameraScanScreen
          run={run}
          adaptor={adaptor}
          optionsVersion={optionsVersion}
          isTorchOn={isTorchOn}
          onReady={setHasTorch}
          onMissing={() => setCamera('missing')}
        />
      ) : null}
      <View style={{ paddingTop: top }} pointerEvents="box-none">
        <View style={styles.top} pointerEvents="box-none">
          <Touchable
            style={styles.circle}
            hitSlop={10}
            accessibilityRole="button"
            accessibilityLabel={t('back')}
            onPress={() => navigation.goBack()}
          >
            <IconFont name="ic_back" size={16} color="#FFF" />
          </Touchable>
          {mode === 'camera' ? (
            <Touchable
              style={styles.circle}
              hitSlop={10}
              accessibilityRole="button"
              accessibilityLabel={t('scanSettings')}
              onPress={openOptions}
            >
              <IconFont name="ic_settings" size={16} color="#FFF" />
            </Touchable>
          ) : null}
        </View>
        {adaptor.renderExtToolBar?.()}
      </View>
      {mode === 'gun' ? (
        <ScanGunScreen run={run} adaptor={adaptor} isCameraMissing={isMissing} />
      ) : null}
      {mode === 'camera' ? (
        <View style={StyleSheet.absoluteFill} pointerEvents="box-none">
          {isMissing ? <Text style={styles.missing}>{t('giveCameraPre')}</Text> : null}
          {adaptor.renderFooterContent?.()}
        </View>
      ) : null}
      {run.problem ? (
        <View style={[styles.problem, { bottom: bottom + 112 }]} accessibilityRole="alert">
          <Text style={styles.problemText}>{run.problem}</Text>
          <TouchableOpacity
            style={styles.goOn}
            accessibilityRole="button"
            onPress={() => run.goOn()}
          >
            <Text style={styles.problemText}>{t('continueScanning')}</Text>
          </TouchableOpacity>
        </View>
      ) : null}
      <View style={[styles.bar, { bottom: bottom + 30 }]} pointerEvents="box-none">
        <View style={styles.side}>
          {mode === 'camera' && hasTorch ? (
            <CameraButton
              icon="ic_eye"
              title={t('torch')}
              onPress={() => setIsTorchOn(!isTorchOn)}
            />
          ) : null}
        </View>
        <View style={styles.modes}>
          {cameraOnly || isMissing
            ? null
            : MODES.map(({ key, title }) => (
                <TouchableOpacity
                  key={key}
                  style={[styles.mode, key === mode && styles.chosen]}
                  accessibilityRole="tab"
                  aria-selected={key === mode}
                  onPress={() => setMode(key)}
                >
                  <Text style={styles.modeText}>{t(title)}</Text>
                </TouchableOpacity>
              ))}
        </View>
        <View style={styles.side}>
          {cameraOnly ? null : (
            <CameraButton
              icon="ic_image"
              title={t('album')}
              onPress={() => readPicture().catch(showError)}
            />
          )}
        </View>
      </View>
    </View>
  );
});

/**
 * Both sides of the bar keep their width of 56 even when empty, so the tabs don't shift when the
 * torch button appears.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#000' },
  top: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingHorizontal: 15,
    paddingVertical: 8,
  },
  circle: {
    width: 30,
    height: 30,
    borderRadius: 15,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#00000080',
  },
  missing: {
    marginTop: 200,
    paddingHorizontal: 40,
    textAlign: 'center',
    fontSize: ScreenScale.fontSize(15),
    color: '#FFF',
  },
  problem: {
    position: 'absolute',
    left: 20,
    right: 20,
    alignItems: 'center',
    gap: 12,
    padding: 16,
    borderRadius: 12,
    backgroundColor: '#000000B3',
  },
  problemText: {
    textAlign: 'center',
    fontSize: ScreenScale.fontSize(15),
    lineHeight: 22,
    color: '#FFF',
  },
  goOn: {
    paddingHorizontal: 20,
    paddingVertical: 6,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: '#FFF',
  },
  bar: {
    position: 'absolute',
    left: 30,
    right: 30,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  side: { width: 56 },
  modes: { flexDirection: 'row', flexShrink: 1 },
  mode: { flexShrink: 1, paddingHorizontal: 14, paddingVertical: 8, borderRadius: 18 },
  chosen: { backgroundColor: '#FFFFFF33' },
  modeText: { fontSize: ScreenScale.fontSize(14), color: '#FFF' },
});
