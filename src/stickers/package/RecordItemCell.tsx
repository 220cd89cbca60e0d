/*
 * Draws one sticker as a card with its names and three buttons, each of which opens a screen for
 * this sticker. As an `observer` it is drawn again when observable values that it reads change.
 * Texts and styles come from the `record` groups of the package's configuration and theme.
 */
import { useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { Text, View } from 'react-native';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Sticker } from '../Sticker';
import { ThrottleButton } from './ThrottleButton';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

/** A sticker of the shop, with the ways to its code, its figures and what it offers. */
export const RecordItemCell = observer(function RecordItemCell({ item }: { item: Sticker }) {
  const navigation = useNavigation<ScreenProps['navigation']>();
  const styles = useTouchStickerThemedStyle().record;
  const { qrCode, figures, edit } = useTouchStickerConstant().record;
  // `route` is the screen to open and also the React key, so no two buttons may share one.
  // `isMain` changes the style of the button and of its text together.
  const buttons = [
    { title: qrCode, route: 'TouchStickerShare' },
    { title: figures, route: 'TouchStickerStat' },
    { title: edit, route: 'TouchStickerDetails', isMain: true },
  ];
  // An empty subtitle gives way to the code, so the line isn't blank. All three screens get the
  // same parameters, `code` and `shopName`.
  return (
    <View style={styles.itemContainer}>
      <View style={styles.header}>
        <Text style={styles.name} numberOfLines={1}>
          {item.name}
        </Text>
        <Text style={styles.shopName} numberOfLines={1}>
          {item.shopName}
        </Text>
      </View>
      <Text style={styles.subTitle} numberOfLines={1}>
        {item.subTitle || item.code}
      </Text>
      <View style={styles.buttons}>
        {buttons.map(({ title, route, isMain }) => (
          <ThrottleButton
            key={route}
            style={isMain ? styles.editButton : styles.button}
            hitSlop={6}
            onPress={() => navigation.navigate(route, { code: item.code, shopName: item.shopName })}
          >
            <Text style={isMain ? styles.editButtonText : styles.buttonText}>{title}</Text>
          </ThrottleButton>
        ))}
      </View>
    </View>
  );
});
