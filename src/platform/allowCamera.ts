import { requestCameraPermissionsAsync } from 'expo-image-picker';
import { t } from '../core/texts/i18n';

/** The picker's camera opens only with the user's leave; browsers ask for it themselves. */
export async function allowCamera() {
  const { granted } = await requestCameraPermissionsAsync();
  if (!granted) throw new Error(t('giveCameraPre'));
}
