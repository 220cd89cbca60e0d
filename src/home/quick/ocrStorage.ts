import { pickImages } from '../../components/picture/pickImages';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { UploadSvc } from '../../net/UploadSvc';

/** Puts the goods of a supplier's paper ticket into stock: its photo is read on the server. */
export async function ocrStorage(navigation: ScreenProps['navigation']) {
  const [photo] = await pickImages();
  if (!photo) return;
  try {
    const docId = await withLoading(() => UploadSvc.uploadPicture(photo));
    navigation.navigate('OcrStorageScreen', { docId, type: 'sync' });
  } catch (error) {
    showError(error);
  }
}
