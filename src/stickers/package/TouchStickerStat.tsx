/*
 * Shows a sticker's figures as a panel of tiles of equal width. It uses the same kind of store as
 * the details page, but an instance of its own and with loadFigures as the reading. useReading
 * runs that reading and supplies the view for when there are no figures; useStickerChanges gets
 * its renew to read again.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PasterDetailStore } from '../PasterDetailStore';
import { useStickerChanges } from '../useStickerChanges';
import { useTileWidth } from '../useTileWidth';
import { StatItemCell } from './StatItemCell';
import { useStickerOperations } from './useStickerOperations';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

/**
 * Smaller tiles than on the details page, where the least is 150.
 */
const TILES = { least: 100, gap: 10, margins: 48 };

/** How often customers opened a sticker and each of its functions. */
export const TouchStickerStat = observer(function TouchStickerStat(
  props: ScreenProps<{ code: string }>,
) {
  const { code } = props.route.params;
  const operations = useStickerOperations();
  const { common, stat: styles } = useTouchStickerThemedStyle();
  const { title, tip } = useTouchStickerConstant().stat;
  // Kept for the life of the page, together with the code it was made with.
  const [store] = useState(() => new PasterDetailStore(code, operations));
  const { renew, emptiness } = useReading(store.loadFigures);
  useStickerChanges(renew, code);
  const { width, measure } = useTileWidth(TILES);
  // An empty list leads to emptiness, be it not read yet or read without result. A figure without
  // a type takes its title as key, so such titles have to differ from one another and from the
  // types.
  return (
    <View style={common.page}>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView style={common.page}>
        {store.figures.length ? (
          <ScrollView onContentSizeChange={measure}>
            <View style={styles.panel}>
              <View style={styles.headingRow}>
                <Text style={styles.heading}>{title}</Text>
                <Text style={styles.tip}>{tip}</Text>
              </View>
              <View style={styles.items}>
                {store.figures.map((item) => (
                  <StatItemCell key={item.type ?? item.title} item={item} width={width} />
                ))}
              </View>
            </View>
          </ScrollView>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </View>
  );
});
