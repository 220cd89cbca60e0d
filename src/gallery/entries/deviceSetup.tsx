/*
 * Shows any step of a cloud printer or scanner set-up on demand, without a device. The names in
 * the strip at the top are keys of STATES; choosing one builds a new session, writes the fields of
 * that state over it and hands the resulting setup to the real SetupPage. The first name can come
 * from the "state" value in the address. Before any of this is drawn, the default export puts a
 * sample print template into the shared PrintManager.
 */
import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { runInAction } from 'mobx';
import { useMemo, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { CloudDeviceNetConfigSession } from '../../devices/netConfig/CloudDeviceNetConfigSession';
import { SetupPage } from '../../devices/setup/CloudDeviceNetConfigScreen';
import { CloudDeviceSetup } from '../../devices/setup/CloudDeviceSetup';
import type { WifiErrorReason } from '../../devices/wifi/describeWifiError';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PrintManager } from '../../print/PrintManager';
import { templateFrom } from '../../print/PrintTemplate';
import { GalleryStack } from '../GalleryStack';
import { address } from '../openDemoShop';

type Session = CloudDeviceNetConfigSession;
/**
 * Limits the samples to these session fields, so a misspelt or renamed field fails to compile.
 * Because all are optional, a sample lists what matters to it and the session keeps its own
 * initial value for the rest.
 */
type State = Partial<
  Pick<
    Session,
    | 'phase'
    | 'mode'
    | 'failure'
    | 'wifiName'
    | 'wifiPassword'
    | 'qrValue'
    | 'sendUnconfirmed'
    | 'isReconfiguring'
    | 'entryOnlineStatus'
    | 'registerInfo'
    | 'refreshedWifiEnvironment'
  >
>;

const wifi = { wifiName: '云裳服饰-2楼', wifiPassword: 'yunshang2026' };
/**
 * The const assertion keeps mode and entryOnlineStatus as literal types. Widened to string they
 * would no longer fit State when spread into the samples.
 */
const byItself = { ...wifi, mode: 'auto', entryOnlineStatus: 'OFFLINE' } as const;
const byHand = { ...byItself, mode: 'manual' } as const;

/**
 * The hotspot failures differ in the Wi-Fi reason alone; the stage, the outer reason and the
 * manual recommendation are fixed here.
 */
const hotspotFailure = (reason: WifiErrorReason): State => ({
  ...byItself,
  phase: 'failed',
  failure: {
    stage: 'hotspot',
    reason: 'hotspot-connect-failed',
    wifiError: { reason, recommendManual: true },
  },
});

/**
 * Samples for the printer. Some differ from a neighbour by one field: 无回复 is 等待 with
 * sendUnconfirmed, and 权限已开 is 没有权限 with a refreshed environment in which the permission is
 * granted. Where a spread is followed by the same field, as with the blank name in 未填写, the later
 * value wins, so the spread has to stay first.
 */
const PRINTER: Record<string, State> = {
  识别设备: { phase: 'registering' },
  识别失败: {
    phase: 'registerFailed',
    failure: { stage: 'register', reason: 'register-error', detail: '设备已被其他商户绑定' },
  },
  检测在线: { phase: 'checkingOnline' },
  状态未知: { phase: 'onlineStatusUnknown' },
  不支持: { phase: 'unsupported' },
  已在线: {
    ...byItself,
    phase: 'initializingHotspot',
    isReconfiguring: true,
    entryOnlineStatus: 'ONLINE',
  },
  填写: { ...byItself, phase: 'inputWifi' },
  未填写: { ...byItself, phase: 'inputWifi', wifiName: '', wifiPassword: '' },
  加入热点: { ...byItself, phase: 'connectingHotspot' },
  手动: { ...byHand, phase: 'awaitingHotspot' },
  手动检测: { ...byHand, phase: 'probing' },
  手动失败: { ...byHand, phase: 'probeFailed' },
  发送: { ...byItself, phase: 'sending' },
  等待: { ...byItself, phase: 'verifying' },
  无回复: { ...byItself, phase: 'verifying', sendUnconfirmed: true },
  超时: { ...byItself, phase: 'verifyTimeout' },
  上线: { ...byItself, phase: 'online', registerInfo: { deviceId: 'QP20001' } },
  找不到热点: hotspotFailure('hotspot-not-found'),
  密码不对: hotspotFailure('auth-failed'),
  没有权限: hotspotFailure('location-permission'),
  权限已开: {
    ...hotspotFailure('location-permission'),
    refreshedWifiEnvironment: { permission: 'granted', ready: true },
  },
  打印机拒绝: {
    ...byItself,
    phase: 'failed',
    failure: { stage: 'send', reason: 'printer-rejected', detail: 'Wi-Fi 密码不正确' },
  },
};

/**
 * The device id has to match the one scripted gives to scanners, so that the code and the session
 * speak of the same device.
 */
const qrValue = JSON.stringify({
  device: 'QS10004',
  ssid: wifi.wifiName,
  password: 'yunshang2026',
});

/**
 * Being a key of this table is what makes a sample a scanner, so a scanner state placed in PRINTER
 * would be opened with printer details.
 */
const SCANNER: Record<string, State> = {
  扫码枪填写: { ...wifi, phase: 'inputWifi' },
  二维码: { ...wifi, phase: 'verifying', qrValue },
  扫码枪超时: { ...wifi, phase: 'verifyTimeout', qrValue },
  扫码枪上线: { ...wifi, phase: 'online', qrValue },
  生成失败: {
    phase: 'failed',
    failure: { stage: 'qr', reason: 'qr-error', detail: '网络连接失败' },
  },
};

/**
 * Names must differ between the two tables. With a shared name the scanner's state would replace
 * the printer's here, which is why the scanner has 扫码枪填写 beside the printer's 填写.
 */
const STATES = { ...PRINTER, ...SCANNER };

/**
 * Turns a name into a setup that stands at that step. 二维码 is found in SCANNER and gives a QS-1
 * session, while 发送 is not and gives a QP-80 one.
 */
function scripted(name: string, navigation: ScreenProps['navigation']) {
  const isScanner = name in SCANNER;
  const model = isScanner ? 'QS-1' : 'QP-80';
  const deviceId = isScanner ? 'QS10004' : 'QP20001';
  const source = isScanner ? 'scanner' : 'printer';
  const session = new CloudDeviceNetConfigSession({ source, deviceId, serialNo: deviceId, model });
  const entry = { model, kind: source, hotspot: 'QP-80-SETUP', password: 'qp80setup' } as const;
  // One action for both writes, so observers never react to a session that has its model entry but
  // not yet its state.
  runInAction(() => {
    session.modelEntry = { ...entry, only24G: true };
    // Goes after construction so that it overrides the initial values. Object.assign skips
    // undefined, so an unknown name from the address leaves the session as it was built.
    Object.assign(session, STATES[name]);
  });
  return new CloudDeviceSetup(session, navigation);
}

function Setups() {
  const text = texts(useTheme());
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  // The address sets just the starting step; later presses change this state and leave the address
  // alone.
  const [name, setName] = useState(address.get('state') ?? '填写');
  // Keeps one session while the name stays the same, so progress made on the page is not lost on a
  // re-render. SetupPage is keyed by the name as well, so another step mounts it afresh without
  // local state from the last one.
  const setup = useMemo(
    () => scripted(name, navigation as ScreenProps['navigation']),
    [name, navigation],
  );
  return (
    <View style={styles.page}>
      <ScrollView horizontal style={styles.names}>
        {Object.keys(STATES).map((other) => (
          <Pressable key={other} style={styles.name} onPress={() => setName(other)}>
            <Text style={other === name ? text.link : text.note}>{other}</Text>
          </Pressable>
        ))}
      </ScrollView>
      <SetupPage key={name} setup={setup} />
    </View>
  );
}

/** What each step of a set-up looks like, without a device. */
export default function DeviceSetup() {
  // useState is used here for its initialiser, which runs during the first render and thus before
  // Setups is rendered. An effect would run after the children had already read the templates. The
  // list is replaced, not added to, so a second run gives the same result. The template's code is
  // the device id of the sample printer.
  useState(() => {
    const template = {
      ...templateFrom({ id: 1, connectTypeId: 3, code: 'QP20001', scene: 1 }),
      hideUsers: [],
      templateName: '云小票机小票',
      name: '收银台小票',
    };
    PrintManager.shared().print3TemplateManager.templates = [template];
  });
  return <GalleryStack>{Setups}</GalleryStack>;
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  names: { flexGrow: 0 },
  name: { paddingHorizontal: 10, paddingVertical: 12 },
});
