import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { KZImageView } from '../../../components/picture/KZImageView';
import { useTheme } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';
import { pictureOf } from './ShopForm';

interface Props {
  /** Of the pictures on the document server. */
  ids: string[];
  label: string;
  onAdd?: () => void;
  onRemove?: (id: string) => void;
}

const SIDE = 65;

/** Pictures in a row of a form, each with a way to take it off, and a tile that adds one. */
export function PictureTiles({ ids, label, onAdd, onRemove }: Props) {
  const { colors } = useTheme();
  return (
    <View style={styles.tiles}>
      {ids.map((id) => (
        <View key={id}>
          <KZImageView source={pictureOf(id)} urls={pictureOf(id)} style={styles.tile} />
          {onRemove ? (
            <Touchable
              hitSlop={8}
              style={styles.remove}
              accessibilityRole="button"
              accessibilityLabel={t('delete')}
              onPress={() => onRemove(id)}
            >
              <IconFont name="ic_close" size={16} color={colors.qk_tertiaryInfoColor} />
            </Touchable>
          ) : null}
        </View>
      ))}
      {onAdd ? (
        <TouchableOpacity
          style={[styles.tile, styles.add]}
          accessibilityRole="button"
          accessibilityLabel={label}
          onPress={onAdd}
        >
          <IconFont name="shouye-xinzeng" size={30} color="#AAAAAA" />
        </TouchableOpacity>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 12, padding: 16 },
  tile: { width: SIDE, height: SIDE, borderRadius: 6 },
  add: { alignItems: 'center', justifyContent: 'center', borderWidth: 1, borderColor: '#AAAAAA55' },
  remove: { position: 'absolute', top: -6, right: -6 },
});
