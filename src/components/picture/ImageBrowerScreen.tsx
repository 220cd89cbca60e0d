/*
 * Connects the photo browser to the navigation parameters and adds the buttons for the view switch
 * and for export. The selection is kept twice: as flags on the caller's media objects, which
 * export hands back, and as a list of booleans in state, which makes React draw again. A toggle
 * has to update both.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '../../core/i18n';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { ScreenScale } from '../theme/ScreenScale';
import { PhotoBrowser } from './PhotoBrowser';
import type { PictureSource } from './ReportingImage';

export interface Media {
  photo: PictureSource;
  /** Set by the browser when the user selects the picture. */
  selected?: boolean;
}

interface Params {
  medias: Media[];
  initialIndex?: number;
  displayActionButton?: boolean;
  displaySelectionButtons?: boolean;
  enableGrid?: boolean;
  /**
   * Replaces the navigation's own way back when given, so the caller then has to leave the screen
   * itself.
   */
  goBack?: () => void;
  /**
   * Gets the whole list, not just the selected pictures; the caller tells them apart by their
   * selected flag.
   */
  exportButtonOnClick?: (medias: Media[]) => void;
}

interface Props {
  route: { params: Params };
  navigation: { goBack(): void };
}

/** Shows pictures full screen; what is selected stands in the caller's own list. */
export function ImageBrowerScreen({ route, navigation }: Props) {
  const { medias, initialIndex, exportButtonOnClick, goBack } = route.params;
  const {
    displayActionButton = true,
    displaySelectionButtons = true,
    enableGrid = true,
  } = route.params;
  const [isGrid, setIsGrid] = useState(false);
  const [selected, setSelected] = useState(() => medias.map((media) => Boolean(media.selected)));

  function toggle(index: number) {
    // Writes to the caller's object first, because the state is read from it next. With three
    // unselected pictures, toggle(1) sets the flag of the second and gives [false, true, false].
    // Changing the object alone wouldn't draw anything again.
    medias[index].selected = !medias[index].selected;
    setSelected(medias.map((media) => Boolean(media.selected)));
  }

  return (
    <PhotoBrowser
      photos={medias.map((media) => media.photo)}
      initialIndex={initialIndex}
      selected={selected}
      onToggle={displaySelectionButtons ? toggle : undefined}
      isGrid={isGrid}
      onShowPhoto={() => setIsGrid(false)}
      onBack={goBack ?? (() => navigation.goBack())}
      action={
        <View style={styles.actions}>
          {enableGrid ? (
            <Touchable
              hitSlop={8}
              accessibilityRole="button"
              accessibilityLabel={t(isGrid ? 'showSinglePicture' : 'showAllPictures')}
              onPress={() => setIsGrid(!isGrid)}
            >
              <IconFont name={isGrid ? 'icon_single' : 'icon_list'} size={22} color="#FFF" />
            </Touchable>
          ) : null}
          {displayActionButton ? (
            <Touchable
              hitSlop={8}
              accessibilityRole="button"
              onPress={() => exportButtonOnClick?.(medias)}
            >
              <Text style={styles.export}>{t('export')}</Text>
            </Touchable>
          ) : null}
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  actions: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  export: { fontSize: ScreenScale.fontSize(15), color: '#FFF' },
});
