import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { imagePicker } from '../../platform/imagePicker';
import { endEditing } from '../form/endEditing';
import { ActionSheet } from '../popup/ActionSheet';
import { AppAlert } from '../popup/AppAlert';
import { showError } from '../popup/showError';
import { requestCameraPermission, requestPhotoLibraryPermission } from './devicePermissions';

interface Options {
  /** How many may be chosen from the album. */
  maxFiles?: number;
  /** Cuts a single picture to this size. */
  cropping?: { width: number; height: number };
  /** A page with small print, of which the user can cut off what lies around it. */
  isPaper?: boolean;
  /** Tells the user what the pictures are for. */
  purpose?: string;
}

async function takePhoto({ cropping, isPaper }: Options) {
  const photo = await imagePicker.openCamera(cropping, isPaper);
  return photo ? [photo] : [];
}

async function choosePhotos({ maxFiles = 1, cropping, isPaper }: Options) {
  if (maxFiles > 1) return imagePicker.openPickerForSeveral(maxFiles, showError);
  const photo = await imagePicker.openPicker(cropping, isPaper);
  return photo ? [photo] : [];
}

const ways = [
  {
    title: 'takePhotos',
    allow: ({ purpose }: Options) => requestCameraPermission(purpose),
    refused: 'giveCameraPre',
    pick: takePhoto,
    failed: 'pleaseTakePhotosAgain',
  },
  {
    title: 'selectFromLibrary',
    allow({ purpose }: Options) {
      PermissionSvc.checkStoragePermission(purpose);
      return requestPhotoLibraryPermission();
    },
    refused: 'giveAlbumPre',
    pick: choosePhotos,
    failed: 'pleaseSelAgain',
  },
] as const;

async function pickBy({ allow, refused, pick, failed }: (typeof ways)[number], options: Options) {
  const answer = await allow(options);
  if (answer !== 'granted' && answer !== 'limited') {
    AppAlert.alert(t(refused));
    return [];
  }
  try {
    return await pick(options);
  } catch (error) {
    kzlog(`${t(failed)}: ${(error as Error).message}`);
    AppAlert.alert(t(failed));
    return [];
  }
}

/**
 * Lets the user take a photo or choose from the album, and gives the files: none when he changes his mind
 * or doesn't allow it, which he was told.
 */
export function pickImages(options: Options = {}): Promise<string[]> {
  endEditing();
  return new Promise((resolve) => {
    ActionSheet.showActionSheetWithOptions(
      {
        title: t('selectedHintPrefix'),
        options: ways.map(({ title }) => t(title)),
        cancelText: t('cancel'),
      },
      (index) => resolve(pickBy(ways[index], options)),
      () => resolve([]),
    );
  });
}
