/*
 * Wraps Expo's local authentication and translates its answers into codes of the application's
 * own. `isAuthAvailable` tells a missing sensor or enrolment as a reason in its result, while
 * `authWithBiometric` opens the prompt and turns each failure it reports into an error with a
 * code. The prompt doesn't repeat the first check, so an enrolment missing by then arrives as
 * NOT_AVAILABLE.
 */
import {
  AuthenticationType,
  authenticateAsync,
  hasHardwareAsync,
  isEnrolledAsync,
  type LocalAuthenticationError,
  supportedAuthenticationTypesAsync,
} from 'expo-local-authentication';
import { device } from './device';

export const BiometryTypes = {
  Biometrics: 'Biometrics',
  FaceID: 'FaceID',
  TouchID: 'TouchID',
} as const;

export const UnavailableType = {
  HW_UNAVAILABLE: 'HW_UNAVAILABLE',
  NONE_ENROLLED: 'NONE_ENROLLED',
  SECURITY_UPDATE_REQUIRED: 'SECURITY_UPDATE_REQUIRED:',
  UNKNOWN: 'UNKNOWN',
} as const;

export const AuthErrorCode = {
  AUTH_FAILED: 'AUTH_FAILED',
  NOT_AVAILABLE: 'NOT_AVAILABLE',
  USER_CANCEL: 'USER_CANCEL',
  USER_FALL_BACK: 'USER_FALL_BACK',
  AUTH_ERROR: 'AUTH_ERROR',
} as const;

export interface AuthAvailability {
  available: boolean;
  biometryType?: string;
  /** Why it isn't available. */
  error?: string;
}

/**
 * The message is the bare code, not a text for the user.
 */
export class BiometricError extends Error {
  constructor(readonly code: keyof typeof AuthErrorCode) {
    super(code);
  }
}

/**
 * Several causes share one code. Those that aren't listed, such as `timeout`, end as AUTH_ERROR.
 */
const CODES: Partial<Record<LocalAuthenticationError, keyof typeof AuthErrorCode>> = {
  authentication_failed: 'AUTH_FAILED',
  not_available: 'NOT_AVAILABLE',
  not_enrolled: 'NOT_AVAILABLE',
  passcode_not_set: 'NOT_AVAILABLE',
  lockout: 'NOT_AVAILABLE',
  user_cancel: 'USER_CANCEL',
  app_cancel: 'USER_CANCEL',
  system_cancel: 'USER_CANCEL',
  user_fallback: 'USER_FALL_BACK',
};

/** Recognises the user by face or fingerprint. */
export const biometrics = {
  async isAuthAvailable(): Promise<AuthAvailability> {
    // The order decides the reason: a device without a sensor never gets as far as NONE_ENROLLED.
    if (!(await hasHardwareAsync())) {
      return { available: false, error: UnavailableType.HW_UNAVAILABLE };
    }
    if (!(await isEnrolledAsync())) {
      return { available: false, error: UnavailableType.NONE_ENROLLED };
    }
    // Only iOS has the kind looked up; elsewhere the general name has to do.
    if (device.os !== 'ios') return { available: true, biometryType: BiometryTypes.Biometrics };
    const types = await supportedAuthenticationTypesAsync();
    // On iOS whatever doesn't include a face counts as Touch ID, even an empty list.
    const isFace = types.includes(AuthenticationType.FACIAL_RECOGNITION);
    return {
      available: true,
      biometryType: isFace ? BiometryTypes.FaceID : BiometryTypes.TouchID,
    };
  },

  /** Rejects with a `BiometricError` unless the device recognises the user. */
  async authWithBiometric({ promptMessage }: { promptMessage: string }): Promise<true> {
    // Without the fallback the device's passcode can't stand in for a face or finger.
    const result = await authenticateAsync({ promptMessage, disableDeviceFallback: true });
    if (result.success) return true;
    throw new BiometricError(CODES[result.error] ?? 'AUTH_ERROR');
  },
};
