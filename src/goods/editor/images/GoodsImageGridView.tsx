/*
 * Draws pictures and a video as a sortable grid, with a plus tile at the end where adding is
 * allowed. The grid keeps no list of its own: presses, removals, retries and drags go out through
 * the callbacks, and the changed list comes back as `items`. Each tile watches its own model, so
 * the progress of an upload shows without a new list. Without `editing` the tiles can only be
 * looked at and opened.
 */
import { observer } from 'mobx-react-lite';
import { ActivityIndicator, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import Sortable from 'react-native-sortables';
import Svg, { Path } from 'react-native-svg';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { ReportingImage } from '../../../components/picture/ReportingImage';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { FittingText } from '../../../platform/FittingText';
import { ignoreClickAfterDrag } from '../../../platform/ignoreClickAfterDrag';
import type { ImageOrVideoModel } from './ImageOrVideoModel';

interface Props {
  items: readonly ImageOrVideoModel[];
  /** Left out where nothing may be changed. */
  editing?: {
    canAdd: boolean;
    onAdd: () => void;
    onRemove: (item: ImageOrVideoModel) => void;
    /**
     * Offered only on a tile whose upload has failed.
     */
    onUploadAgain: (item: ImageOrVideoModel) => void;
    /**
     * Gets the whole list in its new order, without the plus tile.
     */
    onSort: (items: ImageOrVideoModel[]) => void;
  };
  /**
   * Called for the video as well as for pictures, whether or not editing is allowed.
   */
  onShow: (item: ImageOrVideoModel) => void;
}

/**
 * This one object has to be shared, since isPiece knows the plus tile by identity; a copy of it
 * would be drawn as a picture. Its key can't meet that of a model, as those are counted numbers
 * such as "1" and "2".
 */
const PLUS = { key: 'plus' };
const COLUMNS = 4;
const GAP = 8;

const isPiece = (entry: { key: string }): entry is ImageOrVideoModel => entry !== PLUS;

/** The pictures and the video of goods as tiles, which a long press lifts to another place. */
export default function GoodsImageGridView({ items, editing, onShow }: Props) {
  // Three pieces with canAdd give four entries, which fill one row; the plus comes last and is
  // held there by its "fixed-order" handle.
  const data: { key: string }[] = [...items, ...(editing?.canAdd ? [PLUS] : [])];
  return (
    <Sortable.Grid
      data={data}
      keyExtractor={({ key }) => key}
      columns={COLUMNS}
      rowGap={GAP}
      columnGap={GAP}
      sortEnabled={Boolean(editing)}
      customHandle
      dragActivationDelay={300}
      onDragStart={ignoreClickAfterDrag}
      onDragEnd={({ fromIndex, toIndex, data: sorted }) => {
        // A tile dropped where it was lifted changes nothing and isn't reported. The sorted data
        // still holds the plus entry, which must not get into the list of models.
        if (fromIndex !== toIndex) editing?.onSort(sorted.filter(isPiece));
      }}
      renderItem={({ item }) => (
        <Sortable.Handle mode={isPiece(item) ? 'draggable' : 'fixed-order'}>
          {isPiece(item) ? (
            <Tile item={item} editing={editing} onShow={onShow} />
          ) : (
            <AddTile onPress={() => editing?.onAdd()} />
          )}
        </Sortable.Handle>
      )}
    />
  );
}

/**
 * Has to be an observer, because an upload sets docId or uploadError on the model long after the
 * tile was drawn. Until one of them is set a spinner covers the picture; an error replaces it with
 * the button to send again, and clearing the error brings the spinner back. A video counts as
 * stored, so it has no spinner. The play sign and the spinner let touches through to the picture
 * below, while the retry cover takes them itself. The remove button comes last to lie above the
 * covers, so a piece can be removed in any of these states.
 */
const Tile = observer(function Tile(props: Omit<Props, 'items'> & { item: ImageOrVideoModel }) {
  const { item, editing, onShow } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const name = t(item.isVideo ? 'goodsVideo' : 'goodsPicture');
  return (
    <View style={styles.tile}>
      <TouchableOpacity
        style={styles.picture}
        accessibilityRole="button"
        accessibilityLabel={name}
        onPress={() => onShow(item)}
      >
        <ReportingImage source={item.smallImageUrls} style={styles.picture} resizeMode="cover" />
      </TouchableOpacity>
      {item.isVideo && (
        <View style={styles.play} pointerEvents="none">
          <Svg width={14} height={14} viewBox="0 0 14 14">
            <Path d="M3 1v12l10-6z" fill="#FFF" />
          </Svg>
        </View>
      )}
      {!item.isStored && !item.uploadError && (
        <View style={styles.cover} pointerEvents="none">
          <ActivityIndicator color="#FFF" />
        </View>
      )}
      {item.uploadError && editing ? (
        <TouchableOpacity
          style={styles.cover}
          accessibilityRole="button"
          onPress={() => editing.onUploadAgain(item)}
        >
          <IconFont name="ic_refresh" size={18} color="#FFF" />
          <Text style={styles.again}>{t('uploadAgain')}</Text>
        </TouchableOpacity>
      ) : null}
      {editing && (
        <Touchable
          style={styles.remove}
          hitSlop={{ top: 4, right: 4, bottom: 10, left: 10 }}
          accessibilityRole="button"
          accessibilityLabel={`${t('delete')} ${name}`}
          onPress={() => editing.onRemove(item)}
        >
          <IconFont name="ic_close" size={9} color="#FFF" />
        </Touchable>
      )}
    </View>
  );
});

/**
 * Stands in the grid like a tile and shares its square shape, but has no model behind it.
 */
function AddTile({ onPress }: { onPress: () => void }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={[styles.tile, styles.add]}
      accessibilityRole="button"
      accessibilityLabel={t('addPicture')}
      onPress={onPress}
    >
      <IconFont name="ic_photo" size={24} color={colors.qk_tertiaryInfoColor} />
      <FittingText style={styles.addText} numberOfLines={2}>
        {t('addPicture')}
      </FittingText>
    </TouchableOpacity>
  );
}

/**
 * The tile takes the width of its column, and aspectRatio makes it as high as it is wide. The play
 * sign is centred by its negative margin: in a tile of 80 its corner is put at 40 and drawn back
 * by 16 to 24, which leaves 24 on the other side of its 32.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    tile: {
      width: '100%',
      aspectRatio: 1,
      borderRadius: 6,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryFillColor,
    },
    picture: { width: '100%', height: '100%' },
    add: {
      alignItems: 'center',
      justifyContent: 'center',
      gap: 4,
      borderWidth: 1,
      borderStyle: 'dashed',
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    addText: { ...texts(theme).caption, paddingHorizontal: 4, textAlign: 'center' },
    cover: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 4,
      backgroundColor: '#00000080',
    },
    again: { ...texts(theme).caption, color: '#FFF' },
    play: {
      position: 'absolute',
      left: '50%',
      top: '50%',
      width: 32,
      height: 32,
      margin: -16,
      borderRadius: 16,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: '#00000080',
    },
    remove: {
      position: 'absolute',
      top: 3,
      right: 3,
      width: 20,
      height: 20,
      borderRadius: 10,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: '#00000099',
    },
  });
}
