import { ActionSheet } from '../../../components/popup/ActionSheet';
import { t } from '../../../core/i18n';
import { imagePicker } from '../../../platform/imagePicker';

async function takePhoto() {
  const photo = await imagePicker.openCamera();
  return photo ? [photo] : [];
}

/** Lets the user take a photo or choose some, at most so many. */
export function pickPictures(limit: number, onPicked: (picked: Promise<string[]>) => void) {
  const ways = [
    { title: t('takePhotos'), pick: takePhoto },
    { title: t('selectFromLibrary'), pick: () => imagePicker.openPickerForSeveral(limit) },
  ];
  const options = ways.map(({ title }) => title);
  ActionSheet.showActionSheetWithOptions({ options }, (index) => onPicked(ways[index].pick()));
}
