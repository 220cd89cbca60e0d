import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { PagedList } from '../../components/list/PagedList';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsSelectionStore } from './GoodsSelectionStore';

interface Params {
  completeHandler?: (goods: GoodsItem) => void;
}

const PICTURE_PIXELS = 200;

/** Picks one style, without the server. */
export const GoodsSelectionScreen = observer(function GoodsSelectionScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const completeHandler = route.params?.completeHandler;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new GoodsSelectionStore());

  const renderItem = useCallback(
    ({ item }: { item: GoodsItem }) => (
      <GoodsRow
        goods={item}
        onPress={() => {
          completeHandler?.(item);
          navigation.goBack();
        }}
      />
    ),
    [completeHandler, navigation],
  );

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseGoods')} />
      <DuoContentSafeAreaView style={styles.page}>
        <PagedList
          store={store}
          renderItem={renderItem}
          keyboardShouldPersistTaps="handled"
          ListHeaderComponent={
            <SearchView
              hint={t('inputCodeNameRemark')}
              onTextChange={(text) => {
                store.searchText = text;
                store.reload().catch(showError);
              }}
            />
          }
        />
      </DuoContentSafeAreaView>
    </View>
  );
});

function GoodsRow({ goods, onPress }: { goods: GoodsItem; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [cover] = goods.docId?.split(',') ?? [];
  return (
    <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={onPress}>
      <KZImageView
        source={getUrlFromAllByHeight.docURLWithWH(cover, PICTURE_PIXELS, PICTURE_PIXELS)}
        userInteractionEnabled={false}
      />
      <View style={styles.texts}>
        <Text style={styles.text} numberOfLines={1}>
          {t('dress_code') + t('colon') + goods.code}
        </Text>
        <Text style={styles.text} numberOfLines={1}>
          {t('name') + t('colon') + goods.name}
        </Text>
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    row: {
      paddingHorizontal: 16,
      paddingVertical: 10,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 6 },
    text: texts(theme).value,
  });
}
