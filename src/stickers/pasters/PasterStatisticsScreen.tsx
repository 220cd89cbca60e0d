/*
 * Shows a sticker's usage figures as tiles under its name. One store reads both the sticker and
 * its figures, joined into a single load for useReading, so first reading, pulling down and
 * renewal go through the same hook. The tiles appear once both parts are there. A row between card
 * and tiles leads to the sticker's own screen.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PullToRefresh } from '../../platform/PullToRefresh';
import { PasterDetailStore } from '../PasterDetailStore';
import { useStickerChanges } from '../useStickerChanges';
import { useTileWidth } from '../useTileWidth';
import { AccessoryRow } from './AccessoryRow';
import { PasterStatisticsCell } from './PasterStatisticsCell';
import { pasterStyles } from './pasterStyles';

/**
 * A smaller least value than the 150 of the detail screen, as these tiles hold just short texts
 * and numbers.
 */
const TILES = { least: 100, gap: 10, margins: 20 };

/** How often customers opened a sticker, and what they tapped there. */
export const PasterStatisticsScreen = observer(function PasterStatisticsScreen({
  navigation,
  route,
}: ScreenProps<{ code: string }>) {
  const { code } = route.params;
  const styles = withPropsStyles(useTheme(), pasterStyles);
  const [store] = useState(() => new PasterDetailStore(code));
  // Both requests start at once and neither waits for the other. If one fails the whole load
  // fails, though the other may still fill its part of the store.
  const load = () => Promise.all([store.load(), store.loadFigures()]);
  const { read, isRefreshing, renew, emptiness } = useReading(load);
  useStickerChanges(renew, code);
  const { width, measure } = useTileWidth(TILES);
  // Both are needed below: a sticker with no figures shows the emptiness and not a bare card.
  const { sticker, figures } = store;
  // A figure without a type is keyed by its title, so such titles must differ within the list.
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('stickerFiguresTitle')} />
      <DuoContentSafeAreaView>
        {sticker && figures.length ? (
          <ScrollView
            onContentSizeChange={measure}
            refreshControl={<PullToRefresh refreshing={isRefreshing} onRefresh={read} />}
          >
            <Text style={styles.tip}>{t('stickerFiguresTip')}</Text>
            <View style={styles.card}>
              <Text style={styles.title}>{sticker.name}</Text>
              <Text style={styles.subTitle}>{sticker.shopName}</Text>
            </View>
            <AccessoryRow
              title={t('stickerSortTitle')}
              onPress={() => navigation.navigate('PasterDetailScreen', { code })}
            />
            <View style={styles.tiles}>
              {figures.map((item) => (
                <PasterStatisticsCell key={item.type ?? item.title} item={item} width={width} />
              ))}
            </View>
          </ScrollView>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});
