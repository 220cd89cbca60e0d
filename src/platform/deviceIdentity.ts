import { modelName } from 'expo-device';
import { NativeConfigBridge } from './NativeConfigBridge';

/** How payment channels know the device. Systems no longer tell a serial number. */
export async function deviceIdentity() {
  const id = await NativeConfigBridge.identifierForVendor();
  return { deviceModel: modelName ?? '', deviceSn: id, deviceId: id };
}
