/*
 * Holds the selection and the choice between grid and pages, and hands both to PhotoBrowser and
 * Footer. The pictures to act on are worked out from the selection at every render, so the count
 * in the footer and both actions agree. Sharing turns into saving where there is no share sheet.
 */
import { useState } from 'react';
import { t } from '../../core/texts/i18n';
import { album } from '../../platform/album';
import { shareSheet } from '../../platform/shareSheet';
import { AppAlert } from '../popup/AppAlert';
import { Toast } from '../popup/Toast';
import { requestPhotoLibraryPermission } from './devicePermissions';
import { Footer } from './Footer';
import { PhotoBrowser } from './PhotoBrowser';

interface Params {
  /** Each picture's addresses, the best first. */
  photos: (string | string[])[];
  initialIndex?: number;
  shareable?: boolean;
}

interface Props {
  route: { params: Params };
  navigation: { goBack(): void };
}

/** Shows pictures full screen; selected ones go to the album or to other applications. */
export function NewImageBrowserScreen({ route, navigation }: Props) {
  const { photos, initialIndex, shareable } = route.params;
  const [isGrid, setIsGrid] = useState(false);
  // One flag for each picture, made at the first render from the list the screen was opened with.
  const [selected, setSelected] = useState<boolean[]>(() => photos.map(() => false));
  // Of several addresses the first is taken: ['a', 'b'] gives 'a', and a plain 'a' gives itself.
  const chosen = photos
    .filter((_photo, index) => selected[index])
    .map((photo) => [photo].flat()[0]);

  function toggle(index: number) {
    setSelected(selected.map((isSelected, other) => (other === index ? !isSelected : isSelected)));
  }

  async function saveToAlbum() {
    const answer = await requestPhotoLibraryPermission();
    // Limited access to the photos is enough to go on.
    if (answer !== 'granted' && answer !== 'limited') {
      AppAlert.alert(t('photoPermissionMissing'));
      return;
    }
    Toast.loading();
    try {
      // Pictures are saved in turn. If the third fails, the first two stay in the album and the
      // rest aren't tried.
      for (const address of chosen) await album.save(address);
      Toast.success(t('savedToAlbum'));
    } catch {
      // The alert opens from the callback of dismiss, not beside the loading toast.
      Toast.dismiss(() => AppAlert.alert(t('savePictureFailed')));
    }
  }

  async function share() {
    if (!(await shareSheet.isAvailable())) return saveToAlbum();
    await shareSheet.sharePictures(chosen).catch(() => AppAlert.alert(t('sharePictureFailed')));
  }

  return (
    <PhotoBrowser
      photos={photos}
      initialIndex={initialIndex}
      selected={selected}
      onToggle={toggle}
      isGrid={isGrid}
      onShowPhoto={() => setIsGrid(false)}
      onBack={() => navigation.goBack()}
      footer={
        <Footer
          shareable={shareable}
          selectCount={chosen.length}
          isGrid={isGrid}
          onChangeShowType={() => setIsGrid(!isGrid)}
          onSaveAssets={saveToAlbum}
          onShare={share}
        />
      }
    />
  );
}
