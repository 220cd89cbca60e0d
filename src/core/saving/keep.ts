import { AppStorage } from '../AppStorage';

/** Stores it on the device; the application goes on without it where that fails. */
export function keep(key: string, data: unknown) {
  AppStorage.save({ key, data }).catch((error) => kzlog(`${key} isn't stored: ${error.message}`));
}
