import { ActionSheet } from '../../../components/popup/ActionSheet';
import { showError } from '../../../components/popup/showError';
import { t } from '../../../core/texts/i18n';
import { imagePicker } from '../../../platform/imagePicker';

async function takePhoto() {
  const photo = await imagePicker.openCamera();
  return photo ? [photo] : [];
}

/** Lets the user take a photo or choose some, at most so many. What he chooses may stay in full size. */
export function pickPictures(
  limit: number,
  onPicked: (picked: Promise<string[]>) => void,
  inFullSize = false,
) {
  const ways = [
    { title: t('takePhotos'), pick: takePhoto },
    {
      title: t('selectFromLibrary'),
      pick: () => imagePicker.openPickerForSeveral(limit, showError, inFullSize),
    },
  ];
  const options = ways.map(({ title }) => title);
  ActionSheet.showActionSheetWithOptions({ options }, (index) => onPicked(ways[index].pick()));
}
