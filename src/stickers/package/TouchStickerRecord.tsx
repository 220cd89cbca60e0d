/*
 * Lists the stickers page by page, with two buttons below: one to collect new stickers and one to
 * scan a sticker. A single PastersStore feeds the list, is reloaded when stickers change, and is
 * also handed to handleCollect. Scanning is left to scanSticker, which gets the operations, the
 * navigation and the names of the routes it may need.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { handleCollect } from '../collectStickers';
import { PastersStore } from '../PastersStore';
import { scanSticker } from '../scanSticker';
import { useStickerChanges } from '../useStickerChanges';
import { RecordItemCell } from './RecordItemCell';
import { ThrottleButton } from './ThrottleButton';
import { useStickerOperations } from './useStickerOperations';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

/** The stickers of the business: the package begins here. */
export const TouchStickerRecord = observer(function TouchStickerRecord(props: ScreenProps) {
  const { navigation } = props;
  const operations = useStickerOperations();
  const { common, record: styles } = useTouchStickerThemedStyle();
  const { title, bind, buy } = useTouchStickerConstant().record;
  // The initializer runs in the first render alone, so the loaded rows outlive later renders of
  // the page.
  const [store] = useState(() => new PastersStore(operations));
  // No code is given here, unlike on the pages about a single sticker. A reload that fails is
  // swallowed on purpose at this place: nobody awaits it, and without the catch it would end as an
  // unhandled rejection.
  useStickerChanges(() => store.reloadShown().catch(() => undefined));
  // This set of pages gives its own route names to the shared scanning code, so these strings must
  // match the names under which the pages are registered.
  const ways = { bindRoute: 'TouchStickerBind', detailsRoute: 'TouchStickerDetails' };

  return (
    <View style={common.page}>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView style={common.page}>
        <PagedList
          store={store}
          contentContainerStyle={styles.list}
          ItemSeparatorComponent={null}
          estimatedItemSize={128}
          renderItem={({ item }) => <RecordItemCell item={item} />}
        />
        <View style={styles.footer}>
          <ThrottleButton style={styles.toBuyBtn} onPress={() => handleCollect(store, navigation)}>
            <Text style={styles.toBuyText}>{buy}</Text>
          </ThrottleButton>
          <ThrottleButton
            style={styles.toBindBtn}
            onPress={() => scanSticker({ operations, navigation, ...ways })}
          >
            <LinearGradient {...common.gradient} style={StyleSheet.absoluteFill} />
            <Text style={styles.toBindText}>{bind}</Text>
          </ThrottleButton>
        </View>
      </DuoContentSafeAreaView>
    </View>
  );
});
