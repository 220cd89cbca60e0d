import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { GradientButton } from '../../components/form/GradientButton';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { IconFont } from '../../components/icons/IconFont';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { KZImageView } from '../../components/picture/KZImageView';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { supplierText } from '../../purchase/ticket/TicketSupplier';
import { TopGlow } from '../home/TopGlow';
import { useSupplierPlatform } from '../SupplierPlatformContext';
import type { StylePictures } from '../supplierPlatform';
import { BoundPicture } from '../suppliers/BoundPicture';
import { type PicturesOf, SupplierPicturesStore } from './SupplierPicturesStore';
import { picturesOf, savePictures } from './savePictures';

interface Props {
  asked: PicturesOf;
  /** Each style has a button for its own pictures too. */
  savesSingleStyles?: boolean;
  shopName?: string;
  shopLogo?: string;
}

/** Pictures of a supplier's goods, which go into the album all at once. */
export const SupplierPicturesPage = observer(function SupplierPicturesPage(props: Props) {
  const { asked, savesSingleStyles, shopName, shopLogo } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const platform = useSupplierPlatform();
  const [store] = useState(() => new SupplierPicturesStore(platform, asked));
  const { emptiness } = useReading(() => store.load());
  const { shop, styles: goods, download } = store;

  const save = (some: StylePictures[]) => savePictures(download, picturesOf(some)).catch(showError);
  const { isRunning, done, total } = download;

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('goodsPictures')} />
      <DuoContentSafeAreaView>
        {savesSingleStyles ? <TopGlow /> : null}
        <FlatList
          data={goods}
          extraData={isRunning}
          keyExtractor={({ styleId }) => String(styleId)}
          contentContainerStyle={styles.content}
          ItemSeparatorComponent={SeparatorLine}
          ListEmptyComponent={emptiness}
          ListHeaderComponent={
            <View style={styles.shop}>
              <BoundPicture source={shopLogo ?? shop.mpErpAvatar} style={styles.logo} />
              <Text style={styles.shopName} numberOfLines={1}>
                {supplierText(shopName ?? shop.mpErpName)}
              </Text>
            </View>
          }
          renderItem={({ item }) => (
            <View style={styles.style}>
              <View style={styles.head}>
                <View style={styles.text}>
                  <Text style={styles.name}>{item.name}</Text>
                  <Text style={styles.note}>{item.code}</Text>
                </View>
                {savesSingleStyles ? (
                  <SecondaryButton
                    isSmall
                    text={t('save')}
                    disabled={isRunning}
                    onPress={() => save([item])}
                  />
                ) : null}
              </View>
              <View style={styles.pictures}>
                {item.pictures.map(({ h360, org }, index) => (
                  <KZImageView
                    key={org?.[0]}
                    source={h360 ?? org}
                    orgPhotos={item.pictures
                      .slice(index)
                      .concat(item.pictures.slice(0, index))
                      .flatMap((picture) => (picture.org ? [picture.org] : []))}
                    style={styles.picture}
                  />
                ))}
              </View>
            </View>
          )}
        />
        {goods.length ? (
          <GradientButton
            style={styles.button}
            containerStyle={styles.buttonContent}
            disabled={isRunning}
            onPress={() => save(goods)}
          >
            <IconFont name="xiangce" size={18} color="#fff" />
            <Text style={styles.buttonText}>
              {isRunning ? t('savingPictures', { done, total }) : t('saveAllPictures')}
            </Text>
          </GradientButton>
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { flexGrow: 1, paddingBottom: 96 },
    shop: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 16 },
    logo: { width: 40, height: 40, borderRadius: 20 },
    shopName: { ...text.heading, flex: 1 },
    style: { gap: 12, padding: 16, backgroundColor: colors.qk_secondaryBackgroundColor },
    head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    text: { flex: 1, gap: 4 },
    name: text.name,
    note: text.note,
    pictures: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    picture: { width: '31%', height: 'auto', aspectRatio: 1 },
    button: {
      position: 'absolute',
      bottom: 28,
      alignSelf: 'center',
      minWidth: 190,
      height: 46,
      borderRadius: 23,
      overflow: 'hidden',
    },
    buttonContent: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 8,
      paddingHorizontal: 24,
      borderRadius: 23,
    },
    buttonText: { ...text.value, fontWeight: '500', color: '#fff' },
  });
}
