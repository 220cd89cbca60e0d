import type { BarcodeType } from 'expo-camera';
import { useEffect, useRef, useState } from 'react';
import {
  KeyboardAvoidingView,
  StyleSheet,
  Text,
  TextInput,
  TouchableOpacity,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '../../core/i18n';
import { CodeCamera } from '../../platform/CodeCamera';
import { ConfirmButton } from '../form/ConfirmButton';
import { plainField } from '../form/plainField';
import { IconFont } from '../icons/IconFont';
import { requestCameraPermission } from '../picture/devicePermissions';
import { Toast } from '../popup/Toast';
import { ScreenScale } from '../theme/ScreenScale';
import type { ScanTask } from './ScanAdaptor';
import { useIsForeground } from './useIsForeground';

interface Props {
  route: { params: { adaptor: ScanTask } };
  navigation: { goBack(): void };
}

const barcodes: BarcodeType[] = ['code39', 'code93', 'code128', 'ean8', 'ean13', 'upc_a', 'upc_e'];

/** Reads codes with the camera; where there is none they are typed. */
export function CommonScanScreen({ route, navigation }: Props) {
  const { adaptor } = route.params;
  const insets = useSafeAreaInsets();
  const [camera, setCamera] = useState<'waiting' | 'ready' | 'missing'>('waiting');
  const [isTorchOn, setIsTorchOn] = useState(false);
  const [typed, setTyped] = useState('');
  const isForeground = useIsForeground();
  const isBusy = useRef(false);

  useEffect(() => {
    requestCameraPermission().then((answer) =>
      setCamera(answer === 'granted' ? 'ready' : 'missing'),
    );
  }, []);

  /** One code at a time; after the last one nothing is read any more. */
  async function handOn(code: string) {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      if (!code) Toast.show(t('failOfScanCode'));
      else if (!(await adaptor.parse(code))) return;
    } catch (error) {
      Toast.show((error as Error)?.message || t('scanResultFailed'));
    }
    isBusy.current = false;
  }

  return (
    <View style={styles.screen}>
      {camera === 'ready' && isForeground ? (
        <CodeCamera
          style={StyleSheet.absoluteFill}
          facing="back"
          enableTorch={isTorchOn}
          barcodeScannerSettings={{ barcodeTypes: codeTypes(adaptor) }}
          onBarcodeScanned={({ data }) => handOn(data)}
          onMountError={() => setCamera('missing')}
        />
      ) : null}
      <View style={styles.frameArea} pointerEvents="none">
        {camera === 'missing' ? <Text style={styles.hint}>{t('cameraMissing')}</Text> : null}
        {camera === 'ready' ? <View style={styles.frame} /> : null}
      </View>
      <TouchableOpacity
        style={[styles.back, { top: insets.top + 8 }]}
        accessibilityRole="button"
        accessibilityLabel={t('back')}
        onPress={() => navigation.goBack()}
      >
        <IconFont name="ic_back" size={16} color="#FFF" />
      </TouchableOpacity>
      <KeyboardAvoidingView behavior="padding" style={styles.bottom}>
        {adaptor.renderFooterContent?.()}
        {adaptor.renderExtToolBar?.()}
        <View style={[styles.typing, { paddingBottom: insets.bottom + 12 }]}>
          {camera === 'ready' ? (
            <TouchableOpacity
              style={[styles.torch, isTorchOn && styles.torchOn]}
              accessibilityRole="button"
              accessibilityLabel={t('torch')}
              onPress={() => setIsTorchOn(!isTorchOn)}
            >
              <IconFont name="ic_eye" size={20} color="#FFF" />
            </TouchableOpacity>
          ) : null}
          <TextInput
            style={styles.input}
            value={typed}
            onChangeText={setTyped}
            placeholder={t('typeCode')}
            accessibilityLabel={t('typeCode')}
            placeholderTextColor="#9ba1aa"
            autoCapitalize="none"
            autoCorrect={false}
            onSubmitEditing={() => typed.trim() && handOn(typed.trim())}
          />
          <ConfirmButton
            style={styles.confirm}
            text={t('confirm')}
            disabled={!typed.trim()}
            onClick={() => {
              setTyped('');
              handOn(typed.trim());
            }}
          />
        </View>
      </KeyboardAvoidingView>
    </View>
  );
}

function codeTypes({ codeType, enableBothCode }: ScanTask): BarcodeType[] {
  if (codeType === 'all' || enableBothCode) return [...barcodes, 'qr'];
  return codeType === 'qrcode' ? ['qr'] : barcodes;
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#000' },
  frameArea: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  frame: { width: 260, height: 260, borderRadius: 16, borderWidth: 2, borderColor: '#FFF' },
  hint: {
    paddingHorizontal: 40,
    textAlign: 'center',
    fontSize: ScreenScale.fontSize(15),
    color: '#FFF',
  },
  back: {
    position: 'absolute',
    left: 15,
    width: 30,
    height: 30,
    borderRadius: 15,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#00000080',
  },
  bottom: { backgroundColor: '#000000b3' },
  typing: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12 },
  torch: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#ffffff33',
  },
  torchOn: { backgroundColor: '#ff9e3d' },
  input: {
    flex: 1,
    minWidth: 0,
    ...plainField,
    height: 44,
    paddingHorizontal: 16,
    borderRadius: 22,
    fontSize: ScreenScale.fontSize(15),
    backgroundColor: '#ffffff1f',
    color: '#FFF',
  },
  confirm: { width: 88 },
});
