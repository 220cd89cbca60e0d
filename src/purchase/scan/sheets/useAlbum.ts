import { useCallback, useEffect, useRef, useState } from 'react';
import { useReading } from '../../../components/list/useReading';
import { requestPhotoLibraryPermission } from '../../../components/picture/devicePermissions';
import { showError } from '../../../components/popup/showError';
import type { Photo } from '../../../platform/Photo';
import { photoLibrary } from '../../../platform/photoLibrary';
import { appendUniqueBatchPhotos, createBatchPhotoPageIndex } from './batchPhotos';

/** The device's photos, page by page, as far as its owner lets the application see them. */
export function useAlbum() {
  const [photos, setPhotos] = useState<Photo[]>([]);
  const [access, setAccess] = useState<string>();
  const pages = useRef({ index: createBatchPhotoPageIndex(), load: 0, hasNext: false, next: 0 });

  const loadFirst = useCallback(async () => {
    const { current: own } = pages;
    own.load += 1;
    const { load } = own;
    const answer = photoLibrary.needsPermission ? await requestPhotoLibraryPermission() : 'granted';
    if (load !== own.load) return;
    setAccess(answer);
    if (answer !== 'granted' && answer !== 'limited') return;
    const { assets, hasNextPage, next } = await photoLibrary.page();
    if (load !== own.load) return;
    Object.assign(own, { index: createBatchPhotoPageIndex(), hasNext: hasNextPage, next });
    setPhotos(appendUniqueBatchPhotos([], assets, own.index));
  }, []);
  const { read, unread } = useReading(loadFirst);

  useEffect(() => {
    const { current: own } = pages;
    return () => {
      own.load += 1;
    };
  }, []);

  async function loadMore() {
    const { current: own } = pages;
    if (!own.hasNext) return;
    own.hasNext = false;
    const { load } = own;
    try {
      const { assets, hasNextPage, next } = await photoLibrary.page(own.next);
      if (load !== own.load) return;
      Object.assign(own, { hasNext: hasNextPage, next });
      setPhotos((listed) => appendUniqueBatchPhotos(listed, assets, own.index));
    } catch (error) {
      if (load !== own.load) return;
      // Whoever scrolls on asks for the page again.
      own.hasNext = true;
      showError(error);
    }
  }

  const extend = () => photoLibrary.extend().then(read).catch(showError);

  return { photos, access, unread, loadMore, extend };
}
