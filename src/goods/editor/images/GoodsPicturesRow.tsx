/*
 * Joins a GoodsPictures to the grid of tiles: what the user does there becomes a call on
 * `pictures`, and the row, being an observer, draws the changed list. The grid is loaded when
 * first drawn, and nothing is shown in its place until then.
 */
import { observer } from 'mobx-react-lite';
import { lazy, Suspense } from 'react';
import { StyleSheet, View } from 'react-native';
import { showError } from '../../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { navigationRef } from '../../../navigation/navigationRef';
import { type GoodsPictures, MOST_PICTURES } from './GoodsPictures';
import type { ImageOrVideoModel } from './ImageOrVideoModel';
import { pickPictures } from './pickPictures';

// The library that moves the tiles isn't needed before somebody opens goods.
const GoodsImageGridView = lazy(() => import('./GoodsImageGridView'));

interface Props {
  pictures: GoodsPictures;
  editable: boolean;
}

/** The pictures and the video of a style. */
export const GoodsPicturesRow = observer(function GoodsPicturesRow({ pictures, editable }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);

  // Gets the promise and not its result, so that a failure while picking is shown here too.
  async function takeOver(picking: Promise<string[]>) {
    try {
      const picked = await picking;
      // The list is read after the wait, so changes made in the meantime are kept. The present
      // pieces must be included, or they would be removed.
      pictures.selectedImagesChanged([...pictures.imageOrVideo, ...picked]);
    } catch (error) {
      showError(error);
    }
  }

  function show(item: ImageOrVideoModel) {
    if (item.isVideo) {
      navigationRef.navigate('WebScreen', { url: item.videoPath });
      return;
    }
    const photos = pictures.photos.map(({ bigImageUrl }) => bigImageUrl);
    // Counted among the pictures alone: with the video in front, the second tile opens at 0.
    const initialIndex = pictures.photos.indexOf(item);
    navigationRef.navigate('NewImageBrowerScreen', { photos, initialIndex });
  }

  // Copying the list reads each of its entries here, so additions and moves redraw the row; the
  // grid itself isn't an observer.
  return (
    <View style={styles.row}>
      <Suspense>
        <GoodsImageGridView
          items={pictures.imageOrVideo.slice()}
          onShow={show}
          editing={
            editable
              ? {
                  canAdd: pictures.imageOrVideo.length < MOST_PICTURES,
                  onAdd: () => pickPictures(pictures.freePlaces, takeOver),
                  onRemove: (item) => pictures.removeImageOrVideo(item),
                  onUploadAgain: (item) => pictures.uploadAgain([item]),
                  onSort: (items) => pictures.setOrder(items),
                }
              : undefined
          }
        />
      </Suspense>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    row: {
      paddingHorizontal: 16,
      paddingVertical: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
