import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { PagedList } from '../../components/list/PagedList';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { showError } from '../../components/popup/showError';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useSupplierPlatform } from '../SupplierPlatformContext';
import type { SuppliedStyle } from '../supplierPlatform';
import { getTwoColumnCardWidth } from './getTwoColumnCardWidth';
import { OneKeyDownloadStore } from './OneKeyDownloadStore';

interface Props {
  navigation: ScreenProps['navigation'];
  /** The session with which the page was opened: it serves where there is no other. */
  slbUrl?: string;
  sessionId?: string;
  // One supplier's shop; without it the goods of all are shown.
  epid?: number;
  sn?: string;
  shopid?: number;
  shopName?: string;
  shopLogo?: string;
}

/** The goods that wholesalers show. One of them leads to all of its pictures. */
export const OneKeyDownload = observer(function OneKeyDownload(props: Props) {
  const { navigation, slbUrl, sessionId, epid, sn, shopid, shopName, shopLogo } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width } = useLayout();
  const platform = useSupplierPlatform();
  const [store] = useState(() => {
    platform.adopt({ slbUrl, sessionId });
    return new OneKeyDownloadStore(platform, { epid, sn, shopid });
  });
  const screen = shopid ? 'OneKeyDownloadDetailSingleShopScreen' : 'OneKeyDownloadDetailScreen';
  const { styleCount = 0, picCount = 0 } = store.sumInfo;

  return (
    <View style={styles.page}>
      <SearchBar
        hint={t('searchByGoodsOrDress')}
        value={store.searchToken}
        onChangeText={(text) => store.setSearchToken(text)}
        onSubmitSearch={() => store.reload().catch(showError)}
      />
      <Text style={styles.tips}>
        {picCount ? t('pictureCounts', { styles: styleCount, pictures: picCount }) : ''}
      </Text>
      <View style={styles.page}>
        <PagedList
          store={store}
          numColumns={2}
          columnWrapperStyle={styles.row}
          ItemSeparatorComponent={null}
          renderItem={({ item }) => (
            <StyleCard
              item={item}
              width={getTwoColumnCardWidth(width)}
              onPress={() =>
                navigation.navigate(screen, { styleId: item.styleId, shopName, shopLogo })
              }
            />
          )}
        />
      </View>
    </View>
  );
});

interface CardProps {
  item: SuppliedStyle;
  width: number;
  onPress: () => void;
}

function StyleCard({ item, width, onPress }: CardProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { code, name, picCount, mpErpName, vxDocCaptions } = item;
  return (
    <TouchableOpacity style={[styles.card, { width }]} accessibilityRole="button" onPress={onPress}>
      <KZImageView
        name={name}
        source={getUrlFromAllByHeight.getCoverFormDocVxCaption(vxDocCaptions?.docId, 'h360')}
        userInteractionEnabled={false}
        style={styles.picture}
      />
      <View style={styles.count}>
        <Text style={styles.countText}>{t('pictureCount', { count: picCount })}</Text>
      </View>
      <View style={styles.text}>
        <Text style={styles.name} numberOfLines={1}>
          {name}
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {[code, mpErpName].filter(Boolean).join('  ')}
        </Text>
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    tips: { ...text.note, paddingHorizontal: 16, paddingVertical: 8 },
    row: { gap: 8, paddingHorizontal: 8, paddingBottom: 8 },
    card: {
      borderRadius: 10,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: '100%', height: 'auto', aspectRatio: 1, borderRadius: 0 },
    count: {
      position: 'absolute',
      top: 8,
      right: 8,
      paddingHorizontal: 8,
      paddingVertical: 2,
      borderRadius: 10,
      backgroundColor: '#00000080',
    },
    countText: { fontSize: 11, lineHeight: 16, color: '#fff' },
    text: { gap: 3, padding: 10 },
    name: text.value,
    note: text.caption,
  });
}
