/*
 * Loads one sticker and shows its functions as tiles, with ways to sort them, edit one, or share
 * the QR code. A PasterDetailStore reads the sticker through the operations, and useReading starts
 * from its load method and supplies what is shown while there is no sticker. The page observes the
 * store, so the name in the header and the tiles follow what was read. The sticker's code goes
 * along to each page opened from here.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { WithTextIcon } from '../../components/icons/WithTextIcon';
import { useReading } from '../../components/list/useReading';
import { useTheme } from '../../components/theme/ThemeKit';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PasterDetailStore } from '../PasterDetailStore';
import { useStickerChanges } from '../useStickerChanges';
import { useTileWidth } from '../useTileWidth';
import { EditButton } from './details/EditButton';
import { FuncItemCell } from './details/FuncItemCell';
import { SloganView } from './details/SloganView';
import { ThrottleButton } from './ThrottleButton';
import { useStickerOperations } from './useStickerOperations';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

/**
 * Goes to useTileWidth, whose one resulting width is shared by the tiles of the page.
 */
const TILES = { least: 150, gap: 10, margins: 20 };

/** What a sticker offers to customers, in the order in which they see it. */
export const TouchStickerDetails = observer(function TouchStickerDetails(
  props: ScreenProps<{ code: string }>,
) {
  const { navigation, route } = props;
  const { code } = route.params;
  const { gradientColor } = useTheme().colors;
  const operations = useStickerOperations();
  const { common, details: styles } = useTouchStickerThemedStyle();
  const { qrCode } = useTouchStickerConstant().record;
  // Made once, in the first render, so later renders keep what was loaded. The store gets the code
  // of that moment; a new code in the same page's route would not make a new store.
  const [store] = useState(() => new PasterDetailStore(code, operations));
  // The method is handed over without its store, so it has to work when called on its own.
  const { renew, emptiness } = useReading(store.load);
  // The same renew serves when stickers change; the code tells the hook which sticker this page is
  // about.
  useStickerChanges(renew, code);
  const { width, measure } = useTileWidth(TILES);

  return (
    <View style={common.page}>
      <NavigationHeaderWithRoute navigationTitleItem={store.sticker?.name} />
      <DuoContentSafeAreaView style={common.page}>
        {store.sticker ? (
          <>
            <ScrollView onContentSizeChange={measure} contentContainerStyle={styles.list}>
              <SloganView />
              <EditButton onPress={() => navigation.navigate('TouchStickerSort', { code })} />
              <View style={styles.row}>
                {store.funcs.map((func) => (
                  <FuncItemCell
                    key={func.type}
                    func={func}
                    width={width}
                    toEdit={({ type }) => navigation.navigate('TouchStickerEdit', { code, type })}
                  />
                ))}
              </View>
            </ScrollView>
            <ThrottleButton
              style={styles.floating}
              accessibilityLabel={qrCode}
              onPress={() => {
                // Read at the press, so it is the name known by then. It may be undefined, which
                // the share page's parameters allow.
                const shopName = store.sticker?.shopName;
                navigation.navigate('TouchStickerShare', { code, shopName });
              }}
            >
              <WithTextIcon backgroundColor={gradientColor} name="ic_share" size={24} />
            </ThrottleButton>
          </>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </View>
  );
});
