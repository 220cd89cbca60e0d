import { BiometryTypes, biometrics } from '../platform/biometrics';
import { carrierLogin } from '../platform/carrierLogin';

// The address "/?phone=13800000001" gives the browser what only phones have: a sensor that always
// recognises the user, and a carrier who knows the phone's number.
const number = new URLSearchParams(globalThis.location.search).get('phone') ?? '';

Object.assign(biometrics, {
  isAuthAvailable: async () => ({ available: true, biometryType: BiometryTypes.FaceID }),
  authWithBiometric: async () => true,
} satisfies Partial<typeof biometrics>);

Object.assign(carrierLogin, {
  init: async () => ({ code: '1000' }),
  prePhoneNum: async () => ({ code: '1000' }),
  startAuthPage: () => carrierLogin.emit({ code: '1000', data: number }),
} satisfies Partial<typeof carrierLogin>);
