import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { GoodsRow } from '../../goods/GoodsRow';
import { salePriceText } from '../../goods/prices/salePriceOf';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PlanGoodsListStore } from './PlanGoodsListStore';

const PICTURE_SIZE = 72;

interface Params {
  /** An activity or a coupon. */
  actId?: number;
  spuIds?: number[];
}

/** The goods for which an offer holds. */
export function ActGoodsListScreen({ route }: ScreenProps<Params>) {
  const { actId, spuIds } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PlanGoodsListStore(spuIds, actId));
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('activityGoods')} />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          renderItem={({ item }: { item: GoodsRow }) => (
            <View style={styles.row}>
              <KZImageView
                name={item.name}
                style={styles.picture}
                source={getUrlFromAllByHeight.docURLWithWH(
                  item.docId?.split(',')[0],
                  PICTURE_SIZE,
                  PICTURE_SIZE,
                )}
                userInteractionEnabled={false}
              />
              <View style={styles.texts}>
                <Text style={styles.name} numberOfLines={2}>
                  {item.name}
                </Text>
                <Text style={styles.code}>{item.code}</Text>
                <Text style={styles.price}>{salePriceText(item)}</Text>
              </View>
            </View>
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: 7 },
    texts: { flex: 1, justifyContent: 'space-between' },
    name: text.name,
    code: text.note,
    price: text.amount,
  });
}
