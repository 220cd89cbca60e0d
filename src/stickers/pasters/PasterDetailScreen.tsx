/*
 * Shows one sticker and leads to the places where its parts are changed. The code from the route
 * makes the store, and useReading runs the store's load and supplies what is shown while there is
 * no sticker. A press on the card opens the dialog for its words, the row below leads to adding
 * and sorting, and a tile opens the editor for its function. The route code goes along to both
 * screens, so they are given no sticker object.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { EmptyView } from '../../components/list/EmptyView';
import { useReading } from '../../components/list/useReading';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PullToRefresh } from '../../platform/PullToRefresh';
import { PasterDetailStore } from '../PasterDetailStore';
import type { OwnFunction } from '../Sticker';
import { useStickerChanges } from '../useStickerChanges';
import { useTileWidth } from '../useTileWidth';
import { AccessoryRow } from './AccessoryRow';
import { PasterFuncCell } from './PasterFuncCell';
import { pasterStyles } from './pasterStyles';
import { TitleChangeModal } from './TitleChangeModal';

/**
 * Kept outside the component so that useTileWidth gets the same object on each render.
 */
const TILES = { least: 150, gap: 10, margins: 20 };

/** One sticker as customers see it: its words, and what it offers. */
export const PasterDetailScreen = observer(function PasterDetailScreen({
  navigation,
  route,
}: ScreenProps<{ code: string }>) {
  const { code } = route.params;
  const styles = withPropsStyles(useTheme(), pasterStyles);
  // Made once, for the code of the first render; another code needs another screen.
  const [store] = useState(() => new PasterDetailStore(code));
  // The load is passed without its store in front, so it must work when called on its own.
  const { read, isRefreshing, renew, emptiness } = useReading(store.load);
  useStickerChanges(renew, code);
  const { width, measure } = useTileWidth(TILES);
  // Undefined or null until a sticker has been read, hence the optional access in the header and
  // the branch below.
  const { sticker } = store;
  // The tiles are memoised, and a new function on each render would make all of them draw again.
  const edit = useCallback(
    ({ type }: OwnFunction) => navigation.navigate('PasterFuncEditScreen', { code, type }),
    [navigation, code],
  );

  // An empty subtitle falls back to the renaming text, since || passes over an empty string as
  // well as a missing one.
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={sticker?.shopName} />
      <DuoContentSafeAreaView>
        {sticker ? (
          <ScrollView
            onContentSizeChange={measure}
            refreshControl={<PullToRefresh refreshing={isRefreshing} onRefresh={read} />}
          >
            <Touchable
              style={styles.card}
              accessibilityRole="button"
              onPress={() => TitleChangeModal.show({ sticker })}
            >
              <Text style={styles.title}>{sticker.name}</Text>
              <Text style={styles.subTitle}>{sticker.subTitle || t('stickerRename')}</Text>
            </Touchable>
            <AccessoryRow
              title={t('stickerAddOrSort')}
              onPress={() => navigation.navigate('PastersSortScreen', { code })}
            />
            {store.funcs.length ? (
              <View style={styles.tiles}>
                {store.funcs.map((func) => (
                  <PasterFuncCell key={func.type} item={func} width={width} onPress={edit} />
                ))}
              </View>
            ) : (
              <EmptyView desc={t('stickerNoFunctions')} />
            )}
          </ScrollView>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});
